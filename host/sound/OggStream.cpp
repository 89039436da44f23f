/*
 * Feeds packed bytes in memory to vorbisfile through callbacks and hands out 16-bit stereo
 * samples. The constructor opens the stream and checks its format, which fixes the channels, rate
 * and length that Seek() and Read() rely on. The library moves at_ through the callbacks while it
 * decodes, so one object serves one playing at a time.
 */
#include "host/sound/OggStream.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace tarnwick::host {
namespace {

constexpr double kLongestSeconds = 3600;  // a file that claims more is damaged

}  // namespace

OggStream::OggStream(std::shared_ptr<const Bytes> ogg) : ogg_(std::move(ogg)) {
    // There is no close callback, as the bytes belong to ogg_. The library keeps `this` as its
    // file, so the object must stay where it is.
    const ov_callbacks callbacks{ReadBytes, SeekBytes, nullptr, TellBytes};
    if (::ov_open_callbacks(this, &file_, nullptr, 0, callbacks) != 0)
        throw std::runtime_error("no Ogg Vorbis sound");
    // The destructor does not run when a constructor throws, so the opened file is cleared here.
    try {
        CheckFormat();
    } catch (const std::runtime_error&) {
        ::ov_clear(&file_);
        throw;
    }
}

OggStream::~OggStream() {
    ::ov_clear(&file_);
}

void OggStream::CheckFormat() {
    const vorbis_info* info = ::ov_info(&file_, -1);
    // With a single logical stream, the channels and rate read here hold to the end.
    if (!info || ::ov_streams(&file_) != 1) throw std::runtime_error("a sound of several pieces");
    if (info->channels < 1 || info->channels > 2) throw std::runtime_error("neither mono nor stereo");
    if (info->rate < 1) throw std::runtime_error("a sound without a rate");
    channels_ = info->channels;
    rate_ = static_cast<int32_t>(info->rate);
    seconds_ = static_cast<double>(::ov_pcm_total(&file_, -1)) / rate_;
    if (!(seconds_ > 0 && seconds_ < kLongestSeconds)) throw std::runtime_error("a sound of no real length");
}

void OggStream::Seek(double seconds) {
    ::ov_pcm_seek(&file_, static_cast<ogg_int64_t>(std::clamp(seconds, 0.0, seconds_) * rate_));
}

// One channel is decoded into the first half and spread from the back. Three samples a b c in six
// places: c goes to 4 and 5, b to 2 and 3, a to 0 and 1. From the front, a would overwrite b.
size_t OggStream::Read(std::span<int16_t> samples) {
    if (channels_ == 2) return ReadChannels(samples);
    const size_t count = ReadChannels(samples.first(samples.size() / 2));
    for (size_t i = count; i-- > 0;)
        samples[2 * i] = samples[2 * i + 1] = samples[i];
    return 2 * count;
}

size_t OggStream::ReadChannels(std::span<int16_t> samples) {
    constexpr int kLittleEndian = 0, kBytesPerSample = 2, kSigned = 1;
    size_t count = 0;
    // ov_read() may give less than it is asked for, so it is called until the span is full or the
    // sound ends.
    while (count < samples.size()) {
        int section = 0;
        const long bytes = ::ov_read(&file_, reinterpret_cast<char*>(samples.data() + count),
                                     static_cast<int>((samples.size() - count) * kBytesPerSample),
                                     kLittleEndian, kBytesPerSample, kSigned, &section);
        if (bytes == OV_HOLE) continue;  // a damaged place: the sound goes on behind it
        if (bytes <= 0) break;
        count += static_cast<size_t>(bytes) / kBytesPerSample;
    }
    return count;
}

// ---- The bytes as the library's file

size_t OggStream::ReadBytes(void* into, size_t size, size_t count, void* stream) {
    OggStream& self = *static_cast<OggStream*>(stream);
    // SeekBytes() keeps at_ within the size, so the subtraction cannot wrap around.
    const size_t length = std::min(size * count, self.ogg_->size() - self.at_);
    if (length > 0) std::memcpy(into, self.ogg_->data() + self.at_, length);
    self.at_ += length;
    return size == 0 ? 0 : length / size;
}

int OggStream::SeekBytes(void* stream, ogg_int64_t offset, int from) {
    OggStream& self = *static_cast<OggStream*>(stream);
    const auto size = static_cast<ogg_int64_t>(self.ogg_->size());
    const ogg_int64_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? TellBytes(stream) : size;
    const ogg_int64_t target = start + offset;
    // The place just behind the last byte is allowed, as the library goes there to learn the
    // length. A refused seek leaves at_ unchanged.
    if (target < 0 || target > size) return -1;
    self.at_ = static_cast<size_t>(target);
    return 0;
}

long OggStream::TellBytes(void* stream) {
    return static_cast<long>(static_cast<OggStream*>(stream)->at_);
}

}  // namespace tarnwick::host
