// Runs the elements of a formula on a stack. The conditions of all events come through here in every step of
// the game, so the stacks lie in the caller's frame and nothing is allocated.
#include <memory>

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/formula/FormulaBase.h"
#include "framework/formula/Operator.h"
#include "framework/ui/Debug.h"

namespace tarnwick::velto::framework::formula {

using teskel::util::Log;
using ui::Debug;

namespace {

// Room for as many values as were announced, of which only those in use are made and unmade.
class ValueStack {
public:
    // The caller must announce enough, because Push does not check. Up to 32 values use near_
    // inside this object; beyond that the room comes from the allocator, and the destructor
    // applies the same limit to decide whether to give it back.
    explicit ValueStack(size_t capacity)
        : capacity_(capacity), values_(capacity <= kNear ? near_ : Allocator().allocate(capacity)) {}
    ~ValueStack() {
        std::destroy_n(values_, size_);
        if (capacity_ > kNear) Allocator().deallocate(values_, capacity_);
    }
    // A copied pointer could still lead into the near_ of the original.
    ValueStack(const ValueStack&) = delete;
    ValueStack& operator=(const ValueStack&) = delete;

    template <class T>
    void Push(T&& value) {
        // size_ grows only after the value is made, so if making it throws, the destructor does
        // not touch that place.
        std::construct_at(values_ + size_, std::forward<T>(value));
        size_++;
    }
    void Pop() { std::destroy_at(values_ + --size_); }
    // Depth 0 is the top. With one value on the stack FromTop(1) throws, which stops an operator
    // that lacks its left operand before it reaches Pop.
    FormulaValue& FromTop(size_t depth) {
        if (depth >= size_) ThrowIndexOutOfRange(static_cast<int64_t>(depth), static_cast<int64_t>(size_));
        return values_[size_ - 1 - depth];
    }
    std::span<FormulaValue> Values() { return {values_, size_}; }

private:
    using Allocator = std::allocator<FormulaValue>;
    static constexpr size_t kNear = 32;

    // Inside a union the values of the array are neither made nor unmade with the object, which
    // leaves that to Push, Pop and the destructor.
    union {
        FormulaValue near_[kNear];
    };
    const size_t capacity_;
    FormulaValue* const values_;
    size_t size_ = 0;
};

bool IsProperty(const Contents* element) {
    return element && (element->Type == ContentsType::Property || element->Type == ContentsType::Call);
}

// The result overwrites left. NOT and SUBSTITUTION have no case, since Run handles them itself,
// and would end in the default like an unknown code.
void Combine(int32_t code, FormulaValue& left, const FormulaValue& right) {
    switch (code) {
        case Operator::OR:
            return left.Set(left.ToBoolean() || right.ToBoolean());
        case Operator::AND:
            return left.Set(left.ToBoolean() && right.ToBoolean());
        case Operator::EQUAL:
            return left.Set(left == right);
        case Operator::NOT_EQUAL:
            return left.Set(left != right);
        case Operator::GREATER:
            return left.Set(left > right);
        case Operator::GREATER_EQUAL:
            return left.Set(left >= right);
        case Operator::LESS:
            return left.Set(left < right);
        case Operator::LESS_EQUAL:
            return left.Set(left <= right);
        case Operator::ADDITION:
            return left.Addition(right);
        case Operator::SUBTRACT:
            return left.Subtract(right);
        case Operator::MULTIPLY:
            return left.Multiply(right);
        case Operator::DIVISION:
            return left.Division(right);
        case Operator::SURPLUS:
            return left.Surplus(right);
        default:
            ThrowIndexOutOfRange(code, Operator::kCount);
    }
}

// An operand stays an element until its operator comes, and then the right one is determined first. Both
// sides of "&&" and "||" always are.
class Evaluation {
public:
    // Operators push nothing, so the number of elements is room enough for the stack.
    Evaluation(FormulaBase& engine, const FormulaData& data, const Ref<FormulaArgs>& args,
               const Array<int32_t>& argi)
        : engine_(engine), data_(data), args_(args), argi_(argi), stack_(data.Contents.size()) {}

    // With a = 6, "a 1 + 5 >" turns a and 1 into 7, then 7 and 5 into true. Each result takes the
    // place of the left operand, so the answer ends up at the bottom of the stack. A formula
    // without elements gives false.
    FormulaValue Run() {
        for (const Contents& element : data_.Contents) {
            if (element.Type != ContentsType::Operator) {
                stack_.Push(element);
            } else if (element.ToLong() == Operator::NOT) {
                Negate();
            } else if (element.ToLong() == Operator::SUBSTITUTION) {
                Assign();
            } else {
                Apply(static_cast<int32_t>(element.ToLong()));
            }
        }
        if (stack_.Values().empty()) return false;
        // An operand that no operator has touched, as in a formula that only names a property, is
        // determined here; so is the property an assignment left behind.
        return std::move(Determined(stack_.Values().front()));
    }

private:
    FormulaValue& Determined(FormulaValue& value) {
        if (value.Element()) value.Determination(engine_, args_, argi_);
        return value;
    }

    void Negate() {
        FormulaValue& value = Determined(stack_.FromTop(0));
        if (Debug::Script) Trace(u"! ", value);
        value.Set(!value.ToBoolean());
    }

    // A property stays on the stack, so that the value of "x=5" is what x says afterwards.
    void Assign() {
        FormulaValue& right = Determined(stack_.FromTop(0));
        // The left side stays undetermined, because its element tells which property to set. In "x
        // y 5 = =" property y gets 5 first, then is asked as the right side, and x gets the
        // answer.
        FormulaValue& left = stack_.FromTop(1);
        if (IsProperty(left.Element())) {
            if (Debug::Script) Log::Info(u" Call " + left.ToString());
            engine_.InvokeCallProperty(left.Element()->ToInt(), FormulaValues({&right, 1}), args_);
        } else {
            if (Debug::Script) Trace(u"", right);
            // Anything but a property merely takes over the right value, so "3=5" gives 5.
            left = right;
        }
        stack_.Pop();
    }

    void Apply(int32_t code) {
        const FormulaValue& right = Determined(stack_.FromTop(0));
        FormulaValue& left = Determined(stack_.FromTop(1));
        if (Debug::Script) Trace(left, code, right);
        Combine(code, left, right);
        stack_.Pop();
    }

    [[gnu::cold]] void Trace(const FormulaValue& left, int32_t code, const FormulaValue& right) {
        Trace(left.ToString() + u" " + Operator::data.at(static_cast<size_t>(code)).ToString() + u" ", right);
    }
    [[gnu::cold]] void Trace(const String& lead, const FormulaValue& last) {
        // The number tells how many values lie below two operands: 0 with two values on the stack,
        // and -1 for a "!" on a single one.
        Log::Info(u" [" + String::Of(std::ssize(stack_.Values()) - 2) + u"] = " + lead + last.ToString());
    }

    FormulaBase& engine_;
    const FormulaData& data_;
    const Ref<FormulaArgs>& args_;
    const Array<int32_t>& argi_;
    ValueStack stack_;
};

// "date>=300": what nearly all conditions of the story are.
bool IsComparison(const std::vector<Contents>& formula) {
    // Only a property without arguments qualifies, because the short way passes none. The range
    // test needs the comparison codes to lie together from EQUAL to LESS_EQUAL.
    return formula.size() == 3 && formula[0].Type == ContentsType::Property && !formula[0].Arguments &&
           formula[1].Type == ContentsType::Integer && formula[2].Type == ContentsType::Operator &&
           formula[2].ToLong() >= Operator::EQUAL && formula[2].ToLong() <= Operator::LESS_EQUAL;
}

// A missing number counts as 0: with two integers, index 2 gives 0, as does any index when argi is
// null.
int64_t ArgumentOf(const Array<int32_t>& argi, int64_t index) {
    return !argi.IsNull() && index >= 0 && index < argi.Length() ? argi[index] : 0;
}

}  // namespace

FormulaValue FormulaBase::_calculate(const FormulaData& data, const Ref<FormulaArgs>& args,
                                     const Array<int32_t>& argi) {
    // Nearly every argument is a lone number.
    if (data.Contents.size() == 1 && data.Contents.front().Type == ContentsType::Integer)
        return data.Contents.front().ToLong();
    // The short way does not log its comparison, so with Debug::Script on such formulas take the
    // full evaluation.
    if (IsComparison(data.Contents) && !Debug::Script) {
        FormulaValue value = InvokeGetProperty(data.Contents[0].ToInt(), {}, args);
        Combine(data.Contents[2].ToInt(), value, data.Contents[1].ToLong());
        return value;
    }
    return Evaluation(*this, data, args, argi).Run();
}

FormulaValue FormulaBase::_calculate(const String& expression, const Ref<FormulaArgs>& args,
                                     const Array<int32_t>& argi) {
    return _calculate(*_parse(expression), args, argi);
}

void FormulaValue::Determination(FormulaBase& formula, const Ref<FormulaArgs>& args,
                                 const Array<int32_t>& argi) {
    const Contents* element = Element();
    if (!element) return;
    switch (element->Type) {
        case ContentsType::Operator:
            return;
        case ContentsType::Boolean:
            return Set(element->ToLong() != 0);
        case ContentsType::Integer:
        case ContentsType::Long:
            return Set(element->ToLong());
        case ContentsType::Single:
            return Set(element->ToFloat());
        case ContentsType::String:
            return Set(element->Text());
        case ContentsType::Argument:
            return Set(ArgumentOf(argi, element->ToLong()));
        case ContentsType::Property:
        case ContentsType::Call:
            return AskProperty(formula, args, argi);
    }
}

// The arguments lie in this frame: a hook may come to evaluate the same element again.
void FormulaValue::AskProperty(FormulaBase& formula, const Ref<FormulaArgs>& args,
                               const Array<int32_t>& argi) {
    // This refers to the element inside the formula, not to this value, so it can still be printed
    // after *this is assigned or contents_ is cleared.
    const Contents& element = *contents_;
    const auto id = static_cast<int32_t>(element.ToLong());
    ValueStack results(element.Arguments ? element.Arguments->size() : 0);
    if (element.Arguments) {
        // The arguments are evaluated from first to last before the property is invoked, with the
        // same args and argi, so "$n" means the same inside them.
        for (const FormulaData& argument : *element.Arguments)
            results.Push(formula._calculate(argument, args, argi));
    }
    if (element.Type == ContentsType::Property) {
        *this = formula.InvokeGetProperty(id, FormulaValues(results.Values()), args);
        if (Debug::Script) Log::Info(u" Get " + element.ToString() + u" -> " + ToString());
        return;
    }
    formula.InvokeCallProperty(id, FormulaValues(results.Values()), args);
    // Without an element the value counts as determined; otherwise the next Determined would make
    // the call a second time. What remains is the text of the call, such as "name(1,2)".
    contents_ = nullptr;
    text_ = element.ToString();
    if (Debug::Script) Log::Info(u" Call " + text_);
}

}  // namespace tarnwick::velto::framework::formula
