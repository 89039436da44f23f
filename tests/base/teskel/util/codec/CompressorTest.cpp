#include "base/teskel/util/codec/Compressor.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>
#include <string>

#include "base/common/cfg/Config.h"
#include "host/Log.h"

namespace tarnwick::velto::teskel::util {
namespace {

using common::cfg::Config;
using testing::ElementsAreArray;
using testing::HasSubstr;

// Thousands of blocks are packed here; only the test of the log wants to read about it.
class CompressorTest : public testing::Test {
protected:
    void SetUp() override { Config::LOG_COMPRESS = false; }
    void TearDown() override { Config::LOG_COMPRESS = true; }
};

Bytes BytesOf(std::string_view text) {
    return Bytes::Of({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

TEST_F(CompressorTest, PackedFormIsFixedToTheBit) {
    const struct {
        std::string text;
        std::vector<uint8_t> packed;
    } cases[] = {
        {"abc", {0x00, 0x00, 0x00, 0x24, 0x14, 0x73, 0xCC, 0xB0, 0x08}},
        {"aaaa", {0x00, 0x00, 0x00, 0x18, 0x86, 0x19, 0x06}},
        {"mississippi", {0x00, 0x00, 0x00, 0x3F, 0x9C, 0x23, 0x9C, 0x6D, 0xA6, 0x39, 0x84, 0x52}},
    };
    for (const auto& c : cases)
        EXPECT_THAT(Compressor::Compress(BytesOf(c.text)).Span(), ElementsAreArray(c.packed));
}

TEST_F(CompressorTest, NothingStaysNothing) {
    const Bytes empty(0);
    EXPECT_EQ(Compressor::Compress(empty), empty);  // the same array
    EXPECT_EQ(Compressor::Expand(empty), empty);
    EXPECT_TRUE(Compressor::Compress(nullptr).IsNull());
    EXPECT_TRUE(Compressor::Expand(nullptr).IsNull());
}

TEST_F(CompressorTest, LogsTimesWhenAskedTo) {
    std::string log;
    host::SetLogSink([&](std::string_view line) { log.append(line).append("\n"); });
    const Bytes packed = Compressor::Compress(BytesOf("abc"));
    EXPECT_EQ(log, "");
    Config::LOG_COMPRESS = true;
    Compressor::Compress(BytesOf("abc"));
    Compressor::Expand(packed);
    host::SetLogSink({});
    EXPECT_THAT(log, HasSubstr("符号化時間="));
    EXPECT_THAT(log, HasSubstr("圧縮時間="));
    EXPECT_THAT(log, HasSubstr("解凍時間="));
}

// Blocks whose codes are all alike, of very different lengths, and as long as they get.
std::vector<Bytes> Samples() {
    std::vector<Bytes> samples = {BytesOf("a"), BytesOf("ab"), BytesOf(std::string(1000, '\0'))};
    std::mt19937 random(7);
    for (int size : {3, 9, 100, 5000}) {
        Bytes even(size);
        Bytes skewed(size);
        for (int i = 0; i < size; ++i) {
            even[i] = static_cast<uint8_t>(random());
            skewed[i] = static_cast<uint8_t>(std::countr_zero(random() | 1u << 31) * 37);
        }
        samples.push_back(even);
        samples.push_back(skewed);
    }
    std::string fibonacci;
    for (int a = 1, b = 1, value = 0; value < 24; ++value, b += a, a = b - a) {
        fibonacci.append(static_cast<size_t>(a), static_cast<char>(200 + value));
    }
    samples.push_back(BytesOf(fibonacci));
    return samples;
}

TEST_F(CompressorTest, ExpandGivesTheInputBack) {
    for (const Bytes& sample : Samples()) {
        EXPECT_THAT(Compressor::Expand(Compressor::Compress(sample)).Span(), ElementsAreArray(sample));
    }
}

// Damaged blocks come from other programs and from the network: they may give other data or an error, but
// never a crash, an endless loop, or more data than their bits can hold.
void ExpandAnything(const Bytes& packed) {
    try {
        const Bytes data = Compressor::Expand(packed);
        EXPECT_LE(data.Length(), packed.Length() * 8);
    } catch (const Exception&) {
    }
}

TEST_F(CompressorTest, DamagedBlocksAreHarmless) {
    std::mt19937 random(11);
    for (const Bytes& sample : Samples()) {
        const Bytes packed = Compressor::Compress(sample);
        const int32_t length = packed.Length();
        for (int32_t cut = 1; cut < length; cut += 1 + length / 200) {
            const Bytes rest = Bytes::Of(packed.Span().first(static_cast<size_t>(cut)));
            EXPECT_THAT([&] { Compressor::Expand(rest); },
                        testing::ThrowsMessage<Exception>(HasSubstr("data are damaged")));
        }
        for (int i = 0; i < 300; ++i) {
            const Bytes damaged = packed.Clone();
            damaged[static_cast<int64_t>(random() % std::min(400u, static_cast<unsigned>(length)))] ^=
                static_cast<uint8_t>(1 + random() % 255);
            ExpandAnything(damaged);
        }
    }
    for (int i = 0; i < 3000; ++i) {
        Bytes noise(4 + static_cast<int32_t>(random() % 300));
        for (uint8_t& b : noise)
            b = static_cast<uint8_t>(random());
        noise[0] = noise[1] = 0;
        noise[2] &= 7;
        ExpandAnything(noise);
    }
}

TEST_F(CompressorTest, RefusesTreesThatCompressNeverWrites) {
    const struct {
        const char* what;
        std::vector<uint8_t> packed;
    } cases[] = {
        {"a lone leaf at the root", {0, 0, 0, 40, 0x83, 0, 0, 0, 0}},
        {"a step to a child that isn't there", {0, 0, 0, 16, 0x06, 0xFE}},
        {"a negative number of bits", {0xFF, 0xFF, 0xFF, 0xFF, 0x86, 0x19, 0x06}},
        {"no tree", {0, 0, 0, 0}},
    };
    for (const auto& c : cases)
        EXPECT_THROW(Compressor::Expand(Bytes::Of(c.packed)), Exception) << c.what;

    Bytes endless(100'004);  // left children all the way down
    endless[1] = 0x0C;
    EXPECT_THROW(Compressor::Expand(endless), FormatException);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
