// The errors of the game's own code: a message for the log, the error that caused it, and the type's name as
// it is shown in reports. Those of host/ and of the standard library are only std::exceptions, so code that
// survives any error catches these. The end of a worker thread (ThreadAbort) is neither, so it passes by.
#pragma once

#include <exception>
#include <string>

#include "base/String.h"

namespace tarnwick {

class Exception : public std::exception {
public:
    explicit Exception(String message = nullptr, std::exception_ptr inner = nullptr);

    const String& Message() const { return message_; }
    // The error that led to this one, or null.
    std::exception_ptr Inner() const { return inner_; }
    // The class's own name, without its namespace.
    virtual const char* TypeName() const { return "Exception"; }
    // Type and message, then those of the inner errors: what a log or an error report shows.
    virtual String ToString() const;

    const char* what() const noexcept override { return what_.c_str(); }

private:
    String message_;
    std::exception_ptr inner_;
    std::string what_;  // the message in UTF-8, for callers that know only std::exception
};

// The text of any error that was caught as an exception_ptr; null gives the empty text.
String DescribeError(const std::exception_ptr& error);

// Declares an error class that differs from its base only by its name.
#define TARNWICK_EXCEPTION(Name, Base)                          \
    class Name : public Base {                                  \
    public:                                                     \
        using Base::Base;                                       \
        const char* TypeName() const override { return #Name; } \
    }

TARNWICK_EXCEPTION(ArgumentException, Exception);
TARNWICK_EXCEPTION(ArgumentOutOfRangeException, ArgumentException);
TARNWICK_EXCEPTION(ArithmeticException, Exception);
TARNWICK_EXCEPTION(DivideByZeroException, ArithmeticException);
TARNWICK_EXCEPTION(OverflowException, ArithmeticException);
TARNWICK_EXCEPTION(FormatException, Exception);
TARNWICK_EXCEPTION(IndexOutOfRangeException, Exception);
TARNWICK_EXCEPTION(InvalidCastException, Exception);
TARNWICK_EXCEPTION(InvalidOperationException, Exception);
TARNWICK_EXCEPTION(NotImplementedException, Exception);
TARNWICK_EXCEPTION(NotSupportedException, Exception);
TARNWICK_EXCEPTION(NullReferenceException, Exception);
TARNWICK_EXCEPTION(IOException, Exception);

// The checks of the shared words are inline; what happens when one fails is not.
[[noreturn]] void ThrowNullReference();
[[noreturn]] void ThrowIndexOutOfRange(int64_t index, int64_t length);
[[noreturn]] void ThrowPartOutOfRange(int32_t start, int32_t length, int32_t of);
[[noreturn]] void ThrowArrayLength(int64_t length);
[[noreturn]] void ThrowOtherType();

}  // namespace tarnwick
