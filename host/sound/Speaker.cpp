#include "host/sound/Speaker.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <array>
#include <chrono>
#include <optional>
#include <utility>

#include "host/Log.h"
#include "host/sound/OggStream.h"

namespace tarnwick::host {
namespace {

using Steady = std::chrono::steady_clock;

// Eight tenths of a second are decoded ahead; the thread looks in twice for each tenth.
constexpr size_t kBuffers = 8;
constexpr int32_t kBuffersPerSecond = 10;
constexpr std::chrono::milliseconds kRefill(50);
constexpr int32_t kFadesPerSecond = 500;    // as quick as the stroke of a mallet
constexpr std::chrono::seconds kReopen(2);  // between looks for a device that was unplugged

class AudioDevice {
public:
    AudioDevice() : device_(::alcOpenDevice(nullptr)) {
        if (device_) context_ = ::alcCreateContext(device_, nullptr);
        if (context_) ::alcMakeContextCurrent(context_);
    }
    ~AudioDevice() {
        ::alcMakeContextCurrent(nullptr);
        if (context_) ::alcDestroyContext(context_);
        if (device_) ::alcCloseDevice(device_);
    }
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;

    bool Works() const {
        if (!context_) return false;
        ALCint connected = 1;
        if (::alcIsExtensionPresent(device_, "ALC_EXT_disconnect"))
            ::alcGetIntegerv(device_, ALC_CONNECTED, 1, &connected);
        return connected != 0;
    }

private:
    ALCdevice* device_;
    ALCcontext* context_ = nullptr;
};

// What the device plays of one voice.
class Output {
public:
    explicit Output(std::shared_ptr<Voice> voice) : voice_(std::move(voice)), stream_(voice_->Clip().ogg) {
        stream_.Seek(voice_->TakeUp());
        ::alGenSources(1, &source_);
        ::alGenBuffers(kBuffers, buffers_.data());
        free_.assign(buffers_.begin(), buffers_.end());
    }
    ~Output() {
        ::alSourceStop(source_);
        ::alSourcei(source_, AL_BUFFER, 0);
        ::alDeleteSources(1, &source_);
        ::alDeleteBuffers(kBuffers, buffers_.data());
    }
    Output(const Output&) = delete;
    Output& operator=(const Output&) = delete;

    const std::shared_ptr<Voice>& Playing() const { return voice_; }

    bool Update() {  // false when there is nothing more to hear
        // A cut would click, so what the device still has of it ends unheard.
        if (voice_->IsStopped()) {
            ::alSourcef(source_, AL_GAIN, 0);
            return IsSounding();
        }
        const Voice::Tone tone = voice_->CurrentTone();
        ::alSourcef(source_, AL_GAIN, tone.volume);
        ::alSourcef(source_, AL_PITCH, tone.pitch);

        const bool ranDry = begun_ && !ended_ && !IsSounding();
        if (ranDry) stream_.Seek(voice_->Seconds());
        TakeBack();
        bool more = false;
        while (!free_.empty() && Decode(tone.loop))
            more = true;
        // Starts with at least two buffers. On a busy machine, one could end before the next is ready.
        if (more && !IsSounding()) ::alSourcePlay(source_);
        return IsSounding();
    }

private:
    bool IsSounding() const {
        ALint state = AL_STOPPED;
        ::alGetSourcei(source_, AL_SOURCE_STATE, &state);
        return state == AL_PLAYING;
    }

    void TakeBack() {
        ALint played = 0;
        ::alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0; --played) {
            ALuint buffer = 0;
            ::alSourceUnqueueBuffers(source_, 1, &buffer);
            free_.push_back(buffer);
        }
    }

    // Hands one more buffer to the device. A loop goes on in the same buffer, without a gap.
    bool Decode(bool loop) {
        samples_.resize(2 * static_cast<size_t>(stream_.Rate() / kBuffersPerSecond + 1));
        size_t count = stream_.Read(samples_);
        while (loop && count < samples_.size()) {
            stream_.Seek(0);
            const size_t more = stream_.Read(std::span(samples_).subspan(count));
            if (more == 0) break;
            count += more;
        }
        ended_ = count == 0;
        if (ended_) return false;
        if (!std::exchange(begun_, true)) FadeIn();

        const ALuint buffer = free_.back();
        free_.pop_back();
        ::alBufferData(buffer, AL_FORMAT_STEREO16, samples_.data(),
                       static_cast<ALsizei>(count * sizeof(int16_t)), stream_.Rate());
        ::alSourceQueueBuffers(source_, 1, &buffer);
        return true;
    }

    // Music that repeats, or comes back after a jingle, begins in the middle of a wave, which would click.
    void FadeIn() {
        const int32_t length = 2 * (stream_.Rate() / kFadesPerSecond);
        for (int32_t i = 0; i < length; ++i) {
            int16_t& sample = samples_[static_cast<size_t>(i)];
            sample = static_cast<int16_t>(sample * i / length);
        }
    }

    const std::shared_ptr<Voice> voice_;
    OggStream stream_;
    ALuint source_ = 0;
    std::array<ALuint, kBuffers> buffers_{};
    std::vector<ALuint> free_;
    std::vector<int16_t> samples_;
    bool begun_ = false, ended_ = false;
};

// All voices on one device. It is opened for the first of them, and looked for again when it was unplugged.
class Mixer {
public:
    bool IsIdle() const { return outputs_.empty() && waiting_.empty(); }

    void Play(std::shared_ptr<Voice> voice) { waiting_.push_back(std::move(voice)); }

    void Update(bool heard) {
        std::erase_if(waiting_, [](const std::shared_ptr<Voice>& voice) { return !voice->IsPlaying(); });
        if (IsIdle()) return;
        if (device_ && !device_->Works()) Lose();
        if (!device_) Open();
        if (!device_) return;

        ::alListenerf(AL_GAIN, heard ? 1 : 0);
        for (std::shared_ptr<Voice>& voice : waiting_)
            outputs_.push_back(std::make_unique<Output>(std::move(voice)));
        waiting_.clear();
        std::erase_if(outputs_, [](const std::unique_ptr<Output>& output) { return !output->Update(); });
    }

private:
    void Lose() {
        for (const std::unique_ptr<Output>& output : outputs_)
            waiting_.push_back(output->Playing());
        outputs_.clear();
        device_.reset();
    }

    // A machine without any device is asked only once: its sound system complains each time.
    void Open() {
        if (Steady::now() < nextLook_) return;
        device_.emplace();
        if (device_->Works()) {
            nextLook_ = {};
            hadDevice_ = true;
            return;
        }
        device_.reset();
        nextLook_ = hadDevice_ ? Steady::now() + kReopen : Steady::time_point::max();
        if (!hadDevice_) LogLine("There is no audio device: sounds are not heard");
    }

    std::optional<AudioDevice> device_;
    std::vector<std::unique_ptr<Output>> outputs_;
    std::vector<std::shared_ptr<Voice>> waiting_;
    Steady::time_point nextLook_;
    bool hadDevice_ = false;
};

}  // namespace

Speaker& Speaker::Main() {
    static Speaker speaker;
    return speaker;
}

Speaker::Speaker() : thread_([this](const std::stop_token& stop) { Run(stop); }) {}

void Speaker::Play(std::shared_ptr<Voice> voice) {
    std::lock_guard lock(mutex_);
    started_.push_back(std::move(voice));
    woken_ = true;
    wake_.notify_one();
}

void Speaker::Wake() {
    std::lock_guard lock(mutex_);
    woken_ = true;
    wake_.notify_one();
}

void Speaker::SetHeard(bool heard) {
    if (heard_.exchange(heard) != heard) Wake();
}

void Speaker::Run(const std::stop_token& stop) {
    Mixer mixer;
    while (!stop.stop_requested()) {
        for (std::shared_ptr<Voice>& voice : WaitForWork(stop, !mixer.IsIdle()))
            mixer.Play(std::move(voice));
        mixer.Update(heard_);
    }
}

std::vector<std::shared_ptr<Voice>> Speaker::WaitForWork(const std::stop_token& stop, bool playing) {
    std::unique_lock lock(mutex_);
    const auto woken = [this] { return woken_; };
    if (playing) {
        wake_.wait_for(lock, stop, kRefill, woken);
    } else {
        wake_.wait(lock, stop, woken);
    }
    woken_ = false;
    return std::exchange(started_, {});
}

}  // namespace tarnwick::host
