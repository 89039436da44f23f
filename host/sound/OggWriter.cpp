/*
 * Encodes samples in memory: the headers first, then the samples block by block, then an empty
 * block that marks the end. Encoder holds the state of libvorbis and libogg; samples become
 * packets, packets become pages, and Append() collects the pages in its bytes.
 */
#include "host/sound/OggWriter.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <stdexcept>

namespace tarnwick::host {
namespace {

constexpr float kQuality = 0.4f;
constexpr size_t kBlock = 1024;  // samples handed over at once

// The encoder's parts, which must be cleared in the opposite order.
struct Encoder {
    vorbis_info info{};
    vorbis_comment comment{};
    vorbis_dsp_state state{};
    vorbis_block block{};
    ogg_stream_state stream{};
    Bytes ogg;

    // The stream has the fixed serial number 1; a random one would make the bytes differ from run
    // to run.
    Encoder(int32_t channels, int32_t rate) {
        ::vorbis_info_init(&info);
        // Only info has been set up so far, and the destructor does not run after a throw, so it
        // is cleared alone.
        if (::vorbis_encode_init_vbr(&info, channels, rate, kQuality) != 0) {
            ::vorbis_info_clear(&info);
            throw std::invalid_argument("no sound can have " + std::to_string(rate) + " samples a second");
        }
        ::vorbis_comment_init(&comment);
        ::vorbis_analysis_init(&state, &info);
        ::vorbis_block_init(&state, &block);
        ::ogg_stream_init(&stream, 1);
    }

    ~Encoder() {
        ::ogg_stream_clear(&stream);
        ::vorbis_block_clear(&block);
        ::vorbis_dsp_clear(&state);
        ::vorbis_comment_clear(&comment);
        ::vorbis_info_clear(&info);
    }

    void WriteHeaders() {
        ogg_packet packets[3];
        ::vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
        for (ogg_packet& packet : packets)
            ::ogg_stream_packetin(&stream, &packet);
        ogg_page page;
        // Flushing forces out pages that are not full, since Vorbis wants the audio to begin on a
        // page of its own.
        while (::ogg_stream_flush(&stream, &page) != 0)
            Append(page);
    }

    // Needs whole groups of one sample per channel. In stereo, sample 5 goes to channel 1, place
    // 2.
    void Write(std::span<const float> samples) {  // none: the end
        const auto channels = static_cast<size_t>(info.channels);
        const size_t count = samples.size() / channels;
        if (!samples.empty()) {
            float** buffer = ::vorbis_analysis_buffer(&state, static_cast<int>(count));
            for (size_t i = 0; i < samples.size(); ++i)
                buffer[i % channels][i / channels] = samples[i];
        }
        ::vorbis_analysis_wrote(&state, static_cast<int>(count));
        // The encoder gathers samples until a block is complete, so one call may yield several
        // packets or none.
        while (::vorbis_analysis_blockout(&state, &block) == 1) {
            ::vorbis_analysis(&block, nullptr);
            ::vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (::vorbis_bitrate_flushpacket(&state, &packet) != 0)
                ::ogg_stream_packetin(&stream, &packet);
        }
        ogg_page page;
        // Takes full pages only; the rest waits for later packets, or comes out once the last
        // packet marks the end.
        while (::ogg_stream_pageout(&stream, &page) != 0)
            Append(page);
    }

    void Append(const ogg_page& page) {
        ogg.insert(ogg.end(), page.header, page.header + page.header_len);
        ogg.insert(ogg.end(), page.body, page.body + page.body_len);
    }
};

}  // namespace

Bytes EncodeOgg(std::span<const float> samples, int32_t channels, int32_t rate) {
    Encoder encoder(channels, rate);
    encoder.WriteHeaders();
    // 2500 samples go in as 1024, 1024 and 452. The block size is even, so it never parts the two
    // sides of a stereo sample.
    for (size_t at = 0; at < samples.size(); at += kBlock)
        encoder.Write(samples.subspan(at, std::min(kBlock, samples.size() - at)));
    encoder.Write({});
    return std::move(encoder.ogg);
}

}  // namespace tarnwick::host
