// The engine of the formula language, in which the tables state conditions, amounts and actions:
// "a>=1000&&b>2", "price+10%", "[name]5". It compiles texts and evaluates them, and reaches the game only
// through named properties, which a derived engine registers and answers. For the UI thread.
//
//     Formula::Calculate(u"$0*2+1", Array<int32_t>::Of({20})).ToInt()
//
// FormulaText.cpp rewrites a text and cuts it into tokens, FormulaCompiler.cpp makes elements of them, and
// FormulaEvaluation.cpp runs those.
#pragma once

#include "framework/formula/FormulaArgs.h"
#include "framework/formula/FormulaData.h"
#include "framework/formula/FormulaValue.h"
#include "framework/formula/PropertyFormat.h"

namespace tarnwick::velto::framework::data {
class DataPointer;
}

namespace tarnwick::velto::framework::formula {

class FormulaBase {
public:
    virtual ~FormulaBase() = default;
    FormulaBase(const FormulaBase&) = delete;
    FormulaBase& operator=(const FormulaBase&) = delete;

    Ref<FormulaData> _parse(const String& expression);
    Ref<FormulaData> _read(data::DataPointer& p);  // compiles the cell and moves on to the next
    // `args` goes to the hooks, `argi` is what "$0", "$1" … read; both may be null.
    FormulaValue _calculate(const FormulaData& data, const Ref<FormulaArgs>& args,
                            const Array<int32_t>& argi);
    FormulaValue _calculate(const String& expression, const Ref<FormulaArgs>& args,
                            const Array<int32_t>& argi);

    const PropertyFormat* FindProperty(const String& name) const;  // null when there is none
    // The name that the last engine has registered for this id; the number itself if none has.
    static String PropertyName(int32_t id);

    // What an argument that is described as "?" stands for, when it is compiled.
    virtual FormulaValue ReadPropertyArgument(int32_t id, int32_t index, const String& value, bool isCall);
    // Whether the first argument of this call is the number of a talk or the like. Every build of the content
    // gives those anew.
    virtual bool NamesSpeech(int32_t /*id*/) const { return false; }
    virtual void InvokeCallProperty(int32_t id, FormulaValues value, const Ref<FormulaArgs>& args) = 0;
    virtual FormulaValue InvokeGetProperty(int32_t id, FormulaValues arguments,
                                           const Ref<FormulaArgs>& args) = 0;

    // Each sets the value to 0 if it fails.
    static bool TryParseInt(const String& s, int32_t& v);
    static bool TryParseLong(const String& s, int64_t& v);
    static bool TryParseFloat(const String& s, float& v);

    static String LT(const String& text, const String& arg = nullptr);
    static String LT(const String& text, int64_t arg) { return LT(text, String::Of(arg)); }

protected:
    FormulaBase() = default;

    // For the constructor. PropertyFormat tells how arguments are described; null describes none.
    void AddProperty(int32_t id, const String& name, const String& callArgs, const String& getArgs);

    [[noreturn]] static void FailCall(int32_t id);
    [[noreturn]] static void FailGet(int32_t id);

private:
    std::vector<PropertyFormat> propertyFormats_;
};

// The base of the engine T, whose hooks take arguments of class U. There is one object of each T.
template <class T, class U>
class FormulaBaseT : public FormulaBase {
public:
    static T& instance() {
        static T engine;
        return engine;
    }

    static Ref<FormulaData> Parse(const String& expression) { return instance()._parse(expression); }
    static Ref<FormulaData> Read(data::DataPointer& p) { return instance()._read(p); }

    static FormulaValue Calculate(const String& expression, const Ref<U>& args = nullptr,
                                  const Array<int32_t>& argi = nullptr) {
        return instance()._calculate(expression, args, argi);
    }
    static FormulaValue Calculate(const Ref<FormulaData>& data, const Ref<U>& args = nullptr,
                                  const Array<int32_t>& argi = nullptr) {
        return instance()._calculate(*data, args, argi);
    }
    static FormulaValue Calculate(const String& expression, const Array<int32_t>& argi) {
        return Calculate(expression, nullptr, argi);
    }
    static FormulaValue Calculate(const Ref<FormulaData>& data, const Array<int32_t>& argi) {
        return Calculate(data, nullptr, argi);
    }

    void InvokeCallProperty(int32_t id, FormulaValues value, const Ref<FormulaArgs>& args) final {
        CallProperty(id, value, Own(args));
    }
    FormulaValue InvokeGetProperty(int32_t id, FormulaValues arguments, const Ref<FormulaArgs>& args) final {
        return GetProperty(id, arguments, Own(args));
    }

protected:
    // `args` may be null. An assignment to a property is a call with the one value.
    virtual void CallProperty(int32_t id, FormulaValues /*value*/, U* /*args*/) { FailCall(id); }
    virtual FormulaValue GetProperty(int32_t id, FormulaValues /*arguments*/, U* /*args*/) { FailGet(id); }

private:
    static U* Own(const Ref<FormulaArgs>& args) { return args ? Cast<U>(args).Get() : nullptr; }
};

// The engine without properties, for the formula cells of the tables.
class Formula : public FormulaBaseT<Formula, FormulaArgs> {};

}  // namespace tarnwick::velto::framework::formula
