#pragma once

#include <vorbis/vorbisfile.h>

#include <cstdint>
#include <memory>
#include <span>

#include "host/files/Files.h"

namespace tarnwick::host {

// Decodes Ogg Vorbis from memory, piece by piece. Each playing of a clip has its own.
class OggStream {
public:
    // A std::runtime_error when the bytes are no sound in one piece, with one or two channels.
    explicit OggStream(std::shared_ptr<const Bytes> ogg);
    ~OggStream();
    OggStream(const OggStream&) = delete;
    OggStream& operator=(const OggStream&) = delete;

    int32_t Rate() const { return rate_; }
    double Seconds() const { return seconds_; }

    void Seek(double seconds);

    // Fills `samples` as far as the sound goes, left and right in turn; returns how many there were. A sound
    // with one channel has it on both sides: a device would place it in the room and play it softer.
    size_t Read(std::span<int16_t> samples);

private:
    void CheckFormat();
    size_t ReadChannels(std::span<int16_t> samples);
    static size_t ReadBytes(void* into, size_t size, size_t count, void* stream);
    static int SeekBytes(void* stream, ogg_int64_t offset, int from);
    static long TellBytes(void* stream);

    const std::shared_ptr<const Bytes> ogg_;
    size_t at_ = 0;
    OggVorbis_File file_{};
    int32_t channels_ = 0;
    int32_t rate_ = 0;
    double seconds_ = 0;
};

}  // namespace tarnwick::host
