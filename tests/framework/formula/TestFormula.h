// An engine whose properties write down what is asked of them, and what the tests of formulas and scripts
// share besides.
#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <map>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "framework/formula/FormulaBase.h"

namespace tarnwick::velto::framework::formula {

// Reading a property goes through GetProperty, which appends its name to Asked. Calling one goes
// through CallProperty, which writes into Values or Said or runs Action. Values starts empty, so
// until Reset has run even a, b, x and price fall through to the sum of their arguments and read
// as 0.
class TestFormula : public FormulaBaseT<TestFormula, FormulaArgs> {
public:
    enum Id { A, B, X, PRICE, SUM, PAIR, MANY, SAY, USER, COUNT, DO, IDLE };

    TestFormula() {
        for (const auto& [id, name] : {std::pair<Id, String>(A, u"a"),
                                       {B, u"b"},
                                       {X, u"x"},
                                       {PRICE, u"price"},
                                       {SUM, u"sum"},
                                       {DO, u"do"},
                                       {IDLE, u"idle"}})
            AddProperty(id, name, nullptr, nullptr);
        AddProperty(PAIR, u"pair", nullptr, u"i,i");
        AddProperty(MANY, u"many", nullptr, u"INT,i...");
        AddProperty(SAY, u"say", u"s...", nullptr);
        AddProperty(USER, u"user", u"?", u"?");
        // A name outside ASCII, which reaches Asked as several bytes for each character.
        AddProperty(COUNT, u"施設数", nullptr, u"i");
    }

    void Reset() {
        // The keys of this map decide which properties hold a value: both CallProperty and
        // GetProperty ask Values.contains. Assigning the whole map also drops what a test has
        // added.
        Values = {{A, 1}, {B, 0}, {X, 7}, {PRICE, 200}};
        Said = Asked = "";
        Action = nullptr;
    }
    // Taking the text empties it, so the next check sees only what was said since.
    std::string TakeSaid() { return std::exchange(Said, ""); }

    // Turns the argument's text into a number that tells its length: "abc" gives 1 << 3 = 8, and
    // an empty text gives 1. The shift is defined only for texts shorter than 64 characters.
    // Arguments of calls keep the rule of the base class.
    FormulaValue ReadPropertyArgument(int32_t id, int32_t index, const String& value, bool isCall) override {
        if (isCall) return FormulaBase::ReadPropertyArgument(id, index, value, isCall);
        return value == u"half" ? FormulaValue(0.5f) : FormulaValue(int64_t{1} << value.Length());
    }

    std::map<int32_t, int64_t> Values;    // of a, b, x and price
    std::string Said, Asked;              // what [say] was given; the names of what was read
    std::function<void(int32_t)> Action;  // what [do] does

protected:
    // The order of the branches matters. DO without an Action is not in Values and so ends in the
    // base class, like the other properties that nothing here handles. A property in Values takes
    // the first value, so the caller must pass at least one. SAY joins its words without a
    // separator: "a" and "b" become "ab".
    void CallProperty(int32_t id, FormulaValues value, FormulaArgs* args) override {
        if (id == DO && Action) return Action(value[0].ToInt());
        if (Values.contains(id)) {
            Values[id] = value[0].ToLong();
        } else if (id == SAY) {
            for (const FormulaValue& word : value)
                Said += word.ToString().ToUtf8();
        } else {
            FormulaBaseT::CallProperty(id, value, args);
        }
    }

    // IDLE goes to the base class before its name is noted, so reading it leaves no trace in
    // Asked. The others are noted in the order they are read, which shows a test what an
    // expression has skipped. Without a stored value the result is the sum of the arguments: pair
    // of 2 and 3 gives 5, and no arguments give 0.
    FormulaValue GetProperty(int32_t id, FormulaValues arguments, FormulaArgs* args) override {
        if (id == IDLE) return FormulaBaseT::GetProperty(id, arguments, args);
        Asked += PropertyName(id).ToUtf8();
        if (Values.contains(id)) return Values[id];
        FormulaValue sum = 0;
        for (const FormulaValue& value : arguments)
            sum.Addition(value);
        return sum;
    }
};

// The text that `call` gives, or "error: " and the message.
inline std::string Outcome(const std::function<String()>& call) {
    // Only Exception becomes text; anything else that is thrown passes through and fails the test.
    try {
        return call().ToUtf8();
    } catch (const Exception& error) {
        return std::string("error: ") + error.what();
    }
}

template <class T>
Bytes BytesOf(const T& object) {
    java::io::ByteArrayOutputStream stream;
    object.Serialize(stream);
    return stream.ToByteArray();
}

// The counterpart of BytesOf. It does not check that the object has read the bytes to their end.
template <class T>
void ReadInto(T& object, const Bytes& bytes) {
    java::io::ByteArrayInputStream stream(bytes);
    object.Deserialize(stream);
}

// Every cut must be refused. With any one byte changed the game may be told of an error, but must live.
inline void ExpectToSurviveDamage(const Bytes& good, const std::function<void(const Bytes&)>& use) {
    // Starts with no bytes at all and stops one short of the full length, so the undamaged input
    // is never expected to throw.
    for (int32_t at = 0; at < good.Length(); at++) {
        EXPECT_THROW(use(Bytes::Of(good.Span(0, at))), Exception) << "cut at " << at;
        for (const int32_t value :
             {0, 1, 2, 3, 4, 5, 6, 7, 8, 14, 15, 0x7F, 0x80, 0xFE, 0xFF, good[at] ^ 1}) {
            // A fresh copy for each value keeps the damage to one byte; without it the changes
            // would add up.
            const Bytes damaged = good.Clone();
            damaged[at] = static_cast<uint8_t>(value);
            // The text is thrown away on purpose: reading damaged bytes may succeed or end in an
            // Exception, and both are accepted.
            Outcome([&] {
                use(damaged);
                return String();
            });
        }
    }
}

}  // namespace tarnwick::velto::framework::formula
