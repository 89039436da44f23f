#include "base/teskel/util/codec/Compressor.h"

#include <array>
#include <limits>
#include <queue>
#include <vector>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/codec/EncodeUtil.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::util {
namespace {

constexpr int kHeaderBits = 32;
constexpr int16_t kNone = -1;

// Nodes name each other by their places in the tree. A leaf has no left child.
struct Node {
    int16_t left = kNone;
    int16_t right = kNone;
    uint8_t value = 0;
};
using Tree = std::vector<Node>;

void LogTime(const String& label, int64_t start) {
    using common::cfg::Config;
    if (!Config::PRINT || !Config::LOG_COMPRESS) return;
    constexpr int64_t kTicksPerMilli = host::Clock::kTicksPerSecond / 1000;
    Log::Info(label + String::Of((host::Clock::Ticks() - start) / kTicksPerMilli));
}

Node& At(Tree& tree, int index) {
    return tree[static_cast<size_t>(index)];
}

using Weights = std::array<int32_t, 256>;  // how often each byte value occurs

Weights CountValues(const Bytes& data) {
    // Four counters in turn: one alone waits for itself wherever a value repeats.
    std::array<Weights, 4> counters{};
    size_t turn = 0;
    for (uint8_t value : data)
        ++counters[turn++ % 4][value];
    for (size_t value = 0; value < 256; ++value) {
        for (turn = 1; turn < 4; ++turn)
            counters[0][value] += counters[turn][value];
    }
    return counters[0];
}

// The way from the root to a leaf, the first step in the lowest bit. Longer than 45 steps it can't be: that
// takes more than 2^31 bytes, as the rarest values have to be rare by the Fibonacci numbers.
struct Code {
    uint64_t bits = 0;
    int length = 0;
};
using Codes = std::array<Code, 256>;

// Joins the two lightest nodes until one is left, which becomes the root, the last node of the tree. Of nodes
// with the same weight the younger one goes first.
Tree BuildTree(const Weights& weights) {
    struct Candidate {
        int32_t weight;
        int16_t node;
        bool operator<(const Candidate& other) const {  // whether `other` goes first
            return weight != other.weight ? weight > other.weight : node < other.node;
        }
    };
    Tree tree;
    std::priority_queue<Candidate> candidates;
    auto add = [&](int32_t weight, Node node) {
        candidates.push({weight, static_cast<int16_t>(tree.size())});
        tree.push_back(node);
    };
    auto take = [&] {
        const Candidate first = candidates.top();
        candidates.pop();
        return first;
    };

    for (size_t value = 0; value < weights.size(); ++value) {
        if (weights[value] > 0) add(weights[value], {.value = static_cast<uint8_t>(value)});
    }
    if (tree.size() == 1) tree.push_back({.left = 0, .right = 0});  // so that its code has a length
    while (candidates.size() > 1) {
        const Candidate lowest = take();
        const Candidate second = take();
        add(lowest.weight + second.weight, {.left = second.node, .right = lowest.node});
    }
    return tree;
}

void FindCodes(Tree& tree, int index, Code code, Codes& codes) {
    const Node& node = At(tree, index);
    if (node.left == kNone) {
        codes[node.value] = code;
        return;
    }
    // Right first: where one leaf is both children, the left way is its code.
    const uint64_t step = uint64_t{1} << code.length;
    FindCodes(tree, node.right, {code.bits | step, code.length + 1}, codes);
    FindCodes(tree, node.left, {code.bits, code.length + 1}, codes);
}

// Writes bits into a buffer whose size is known to fit.
class BitWriter {
public:
    explicit BitWriter(std::span<uint8_t> to) : to_(to.data()), end_(to.data() + to.size()) {}

    void Write(uint64_t bits, int count) {  // 57 bits at most
        pending_ |= bits << held_;
        held_ += static_cast<unsigned>(count);
        if (end_ - to_ >= 8) {  // the next call writes over an unfinished byte and those behind it
            for (int i = 0; i < 8; ++i)
                to_[i] = static_cast<uint8_t>(pending_ >> (8 * i));
        } else {
            for (unsigned i = 0; 8 * i < held_; ++i)
                to_[i] = static_cast<uint8_t>(pending_ >> (8 * i));
        }
        to_ += held_ / 8;
        pending_ >>= held_ / 8 * 8;
        held_ %= 8;
    }

private:
    uint8_t* to_;
    uint8_t* end_;
    uint64_t pending_ = 0;  // begins with the bits that the last write left in an unfinished byte
    unsigned held_ = 0;
};

void WriteTree(Tree& tree, int index, BitWriter& out) {
    const Node& node = At(tree, index);
    if (node.left == kNone) {
        out.Write(1, 1);
        out.Write(node.value, 8);
        return;
    }
    out.Write(0, 1);
    WriteTree(tree, node.left, out);
    out.Write(0, 1);
    WriteTree(tree, node.right, out);
}

// The writer comes as a copy, which the compiler can keep in registers.
void WriteData(const Bytes& data, const Codes& codes, BitWriter out) {
    for (uint8_t value : data)
        out.Write(codes[value].bits, codes[value].length);
}

int64_t CountBits(size_t leaves, const Weights& weights, const Codes& codes) {
    // A leaf takes nine bits in the tree, an inner node two, and there is one inner node less than leaves.
    int64_t bits = static_cast<int64_t>(leaves) * 11 - 2;
    for (size_t value = 0; value < weights.size(); ++value)
        bits += int64_t{weights[value]} * codes[value].length;
    return bits;
}

}  // namespace

Bytes Compressor::Compress(const Bytes& data) {
    if (data.IsNullOrEmpty()) return data;

    const int64_t start = host::Clock::Ticks();
    const Weights weights = CountValues(data);
    Tree tree = BuildTree(weights);
    const int root = static_cast<int>(tree.size()) - 1;
    Codes codes;
    FindCodes(tree, root, {}, codes);
    LogTime(u"符号化時間=", start);

    const int64_t bits = CountBits(std::max<size_t>(2, (tree.size() + 1) / 2), weights, codes);
    if (bits > std::numeric_limits<int32_t>::max())
        throw OverflowException(u"too much data for one packed block");

    const int64_t writing = host::Clock::Ticks();
    Bytes packed(static_cast<int32_t>((kHeaderBits + bits + 7) / 8));
    EncodeUtil::IntToByteAry(static_cast<int32_t>(bits), packed, true);
    BitWriter out(packed.Span().subspan(4));
    WriteTree(tree, root, out);
    WriteData(data, codes, out);
    LogTime(u"圧縮時間=", writing);
    return packed;
}

namespace {

[[noreturn]] void ThrowCutShort() {
    throw IndexOutOfRangeException(u"the packed data are damaged: they end too early");
}
[[noreturn]] void ThrowBadTree(const String& what) {
    throw FormatException(u"the packed data are damaged: " + what);
}

constexpr size_t kMaxNodes = 511;  // a tree with all byte values
constexpr int kMaxDepth = 255;
constexpr int kLookupBits = 11;

// Reads the bits of a packed block and refuses to go beyond their end.
class Unpacker {
public:
    explicit Unpacker(const Bytes& data);
    Bytes Run();

private:
    // What the next kLookupBits bits begin with: a byte value and the length of its code, 0 when the code is
    // longer than the lookup.
    struct Entry {
        uint8_t value = 0;
        uint8_t length = 0;
    };

    int16_t ReadTree(int depth);
    void FillLookup(int index, size_t code, int length);
    bool NextBit();
    uint8_t NextValue();
    uint8_t* NextValues(uint8_t* out);

    const uint8_t* data_;
    int64_t position_ = kHeaderBits;
    int64_t end_;
    Tree tree_;
    std::array<Entry, 1 << kLookupBits> lookup_;
};

Unpacker::Unpacker(const Bytes& data) : data_(data.begin()) {
    const int64_t there = int64_t{data.Length()} * 8;
    if (there < kHeaderBits) ThrowCutShort();
    end_ = kHeaderBits + int64_t{EncodeUtil::ByteAryToInt(data, true)};
    if (end_ < kHeaderBits || end_ > there) ThrowCutShort();
}

bool Unpacker::NextBit() {
    if (position_ >= end_) ThrowCutShort();
    const bool bit = data_[position_ / 8] >> (position_ % 8) & 1;
    ++position_;
    return bit;
}

int16_t Unpacker::ReadTree(int depth) {
    if (tree_.size() == kMaxNodes || depth > kMaxDepth) ThrowBadTree(u"a code tree without end");
    const auto index = static_cast<int16_t>(tree_.size());
    tree_.push_back({});
    if (NextBit()) {
        int value = 0;
        for (int i = 0; i < 8; ++i)
            value |= NextBit() << i;
        At(tree_, index).value = static_cast<uint8_t>(value);
        return index;
    }
    const int16_t left = ReadTree(depth + 1);
    const int16_t right = NextBit() ? kNone : ReadTree(depth + 1);
    At(tree_, index) = {.left = left, .right = right};
    return index;
}

void Unpacker::FillLookup(int index, size_t code, int length) {
    if (index == kNone || length > kLookupBits) return;
    const Node& node = At(tree_, index);
    if (node.left != kNone) {
        FillLookup(node.left, code, length + 1);
        FillLookup(node.right, code | size_t{1} << length, length + 1);
        return;
    }
    for (; code < lookup_.size(); code += size_t{1} << length) {
        lookup_[code] = {node.value, static_cast<uint8_t>(length)};
    }
}

uint8_t Unpacker::NextValue() {
    const Node* node = &tree_[0];
    while (node->left != kNone) {
        const int next = NextBit() ? node->right : node->left;
        if (next == kNone) ThrowBadTree(u"a code that leads out of the code tree");
        node = &At(tree_, next);
    }
    return node->value;
}

// Decodes by table, several values to each read of eight bytes, until a long code or the last bytes are met.
uint8_t* Unpacker::NextValues(uint8_t* out) {
    constexpr int kGoodBits = 64 - 7;  // up to seven belong to the value before
    int64_t position = position_;
    for (Entry entry{.length = 1}; entry.length != 0 && end_ - position >= 64;) {
        const uint8_t* from = data_ + position / 8;
        uint64_t bits = 0;
        for (int i = 0; i < 8; ++i)
            bits |= uint64_t{from[i]} << (8 * i);
        bits >>= position % 8;
        for (int i = 0; i < kGoodBits / kLookupBits; ++i) {
            entry = lookup_[bits % lookup_.size()];
            if (entry.length == 0) break;
            *out++ = entry.value;
            bits >>= entry.length;
            position += entry.length;
        }
    }
    position_ = position;
    return out;
}

Bytes Unpacker::Run() {
    ReadTree(0);
    if (tree_[0].left == kNone) ThrowBadTree(u"a code tree without codes");
    FillLookup(0, 0, 0);

    // Every value takes a bit at least.
    const auto values = std::make_unique_for_overwrite<uint8_t[]>(static_cast<size_t>(end_ - position_));
    uint8_t* out = values.get();
    while (position_ < end_) {
        out = NextValues(out);
        if (position_ < end_) *out++ = NextValue();
    }
    return Bytes::Of({values.get(), out});
}

}  // namespace

Bytes Compressor::Expand(const Bytes& data) {
    if (data.IsNullOrEmpty()) return data;
    const int64_t start = host::Clock::Ticks();
    const Bytes expanded = Unpacker(data).Run();
    LogTime(u"解凍時間=", start);
    return expanded;
}

}  // namespace tarnwick::velto::teskel::util
