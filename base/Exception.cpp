/*
 * Turns a chain of errors into one text, outermost first, by letting ToString and DescribeError
 * call each other, and throws the errors that inline checks elsewhere ask for.
 */
#include "base/Exception.h"

namespace tarnwick {

// what_ is built from message_ because the parameter has already been moved from; this needs what_
// to stay declared after message_.
Exception::Exception(String message, std::exception_ptr inner)
    : message_(std::move(message)), inner_(std::move(inner)), what_(message_.ToUtf8()) {}

String Exception::ToString() const {
    String text = String::FromUtf8(TypeName());
    if (!message_.IsNullOrEmpty()) text = text + u": " + message_;
    if (inner_) text = text + u"\n  caused by " + DescribeError(inner_);
    return text;
}

String DescribeError(const std::exception_ptr& error) {
    if (!error) return u"";
    try {
        // Rethrowing is how the error behind an exception_ptr is reached; one of neither kind
        // below passes on to the caller.
        std::rethrow_exception(error);
    } catch (const Exception& e) {
        return e.ToString();
    } catch (const std::exception& e) {
        return String::FromUtf8(e.what());
    }
}

void ThrowNullReference() {
    throw NullReferenceException(u"null reference");
}

void ThrowIndexOutOfRange(int64_t index, int64_t length) {
    throw IndexOutOfRangeException(u"index " + String::Of(index) + u" is outside 0.." +
                                   String::Of(length - 1));
}

void ThrowPartOutOfRange(int32_t start, int32_t length, int32_t of) {
    throw ArgumentOutOfRangeException(u"elements " + String::Of(start) + u" + " + String::Of(length) +
                                      u" of " + String::Of(of));
}

void ThrowArrayLength(int64_t length) {
    throw OverflowException(u"array length " + String::Of(length));
}

void ThrowOtherType() {
    throw InvalidCastException(u"the object is of another type");
}

}  // namespace tarnwick
