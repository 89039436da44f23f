// The bytes of a record, put together by hand, and what every reader owes to them.
#pragma once

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::game {

// Each call appends to data_ and returns the object, so a record is written down as one chain in
// the order in which it is read. Checked and Name also note where a value begins that a reader has
// to examine, and ExpectDamageDoesNotSpread later spoils just those bytes.
class Stored {
public:
    using Data = std::vector<uint8_t>;

    Stored& Byte(int32_t value) { return Number(value, 1); }
    Stored& Flags(std::initializer_list<int32_t> values) { return Each(values, 1); }
    Stored& Shorts(std::initializer_list<int32_t> values) { return Each(values, 2); }
    Stored& Ints(std::initializer_list<int32_t> values) { return Each(values, 4); }
    Stored& Longs(std::initializer_list<int64_t> values) { return Each(values, 8); }
    // The bits of the float are written as they are. Passing the value itself to Number would turn
    // it into a whole number, so that 1.5 became 1.
    Stored& Floats(std::initializer_list<float> values) {
        for (const float value : values)
            Number(std::bit_cast<int32_t>(value), 4);
        return *this;
    }
    // The length in front counts bytes, not characters, and no zero follows the text.
    Stored& Text(std::string_view text) {
        Number(std::ssize(text), 4);
        data_.insert(data_.end(), text.begin(), text.end());
        return *this;
    }
    Stored& Nowhere() { return Ints({123456789, 123456789, 123456789}); }

    // Counts, ids, indexes and kinds: when they are absurd, they must be refused, or be mended while they are
    // read.
    Stored& Checked(std::initializer_list<int32_t> values, int32_t width = 4) {
        for (const int32_t value : values) {
            // The place is noted before the value is appended. Number writes the highest byte
            // first, so this is the one that decides about sign and size.
            checked_.push_back(data_.size());
            Number(value, width);
        }
        return *this;
    }
    Stored& Name(std::string_view name) {
        // The 4 skips the length, so the damage hits the first letter and makes another name of
        // it. An empty name has no such byte and can't be used here.
        checked_.push_back(data_.size() + 4);
        return Text(name);
    }
    Stored& Then(const Stored& more) {
        // The places in `more` count from its own start and are moved by what is already here.
        // This has to come before the insert, which changes data_.size(). `more` must be another
        // object, as both steps read it while this one grows.
        for (const size_t at : more.checked_)
            checked_.push_back(data_.size() + at);
        data_.insert(data_.end(), more.data_.begin(), more.data_.end());
        return *this;
    }

    const Data& data() const { return data_; }

    // `read` gets a stream; it must take all of it.
    static void Load(const Data& data, const auto& read) {
        java::io::ByteArrayInputStream stream(Bytes::Of(data));
        velto::teskel::util::StreamUtil::LoadScope load;
        read(stream);
        // Finish comes after everything has been read, and only then is the stream checked for
        // bytes that nobody took.
        load.Finish();
        EXPECT_EQ(stream.Available(), 0);
    }
    static Data Written(const auto& write) {
        java::io::ByteArrayOutputStream stream;
        write(stream);
        const Bytes bytes = stream.ToByteArray();
        return {bytes.begin(), bytes.end()};
    }

    template <class T>
    Ref<T> Read() const {
        const Ref<T> record = New<T>();
        Load(data_, [&](auto& stream) { record->Deserialize(stream); });
        return record;
    }

    // `read` and `write` get a new record from `make` and a stream.
    void ExpectDamageDoesNotSpread(const auto& make, const auto& read, const auto& write) const {
        for (const size_t at : checked_) {
            // For a stored 5 of four bytes, 0x7F makes 2,130,706,437 and 0x80 makes
            // -2,147,483,643, so each value is tried once far too large and once negative.
            for (const uint8_t top : {0x7F, 0x80}) {
                Data damaged = data_;
                damaged[at] = top;
                const auto record = make();
                try {
                    Load(damaged, [&](auto& stream) { read(*record, stream); });
                } catch (const Exception&) {
                    // A refusal is a good answer. A reader that accepts the record must have
                    // mended the value, so that the byte is different when it is written again.
                    continue;
                }
                EXPECT_NE(Written([&](auto& stream) { write(*record, stream); }).at(at), top)
                    << "byte " << at;
            }
        }
        // Each shorter piece, down to no bytes at all, has to be refused. A record that ended
        // early must not pass as a complete one.
        for (size_t length = 0; length < data_.size(); length++) {
            const Data cut(data_.begin(), data_.begin() + length);
            EXPECT_THROW(Load(cut, [&](auto& stream) { read(*make(), stream); }), Exception)
                << "cut at " << length;
        }
    }

    // Reads it, and expects that it writes the same and that no damage gets into the next save.
    template <class T>
    Ref<T> BothWays() const {
        const Ref<T> record = Read<T>();
        // The bytes have to match before the damage is tried, because the places in checked_ are
        // looked up in what is written as well.
        EXPECT_EQ(Written([&](auto& stream) { record->Serialize(stream); }), data_);
        ExpectDamageDoesNotSpread([] { return New<T>(); },
                                  [](T& owner, auto& stream) { owner.Deserialize(stream); },
                                  [](const T& owner, auto& stream) { owner.Serialize(stream); });
        return record;
    }

private:
    Stored& Number(int64_t value, int32_t width) {
        // The highest byte goes first and the cast keeps the low eight bits: 258 in four bytes
        // becomes 0, 0, 1, 2, and -2 in two bytes becomes 255, 254.
        for (int32_t shift = 8 * (width - 1); shift >= 0; shift -= 8)
            data_.push_back(static_cast<uint8_t>(value >> shift));
        return *this;
    }
    Stored& Each(const auto& values, int32_t width) {
        for (const int64_t value : values)
            Number(value, width);
        return *this;
    }

    Data data_;
    std::vector<size_t> checked_;  // where their highest bytes are
};

}  // namespace tarnwick::game
