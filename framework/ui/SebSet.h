// The poses of a folder of figures. A pose is a group of sprite sets, one for each direction; the table tells
// which set shows the same pose turned, and how fast it moves. A game derives a class T from SebSet<T> whose
// constructor fills it. UI thread only.
#pragma once

#include <optional>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::teskel::ui {
class ResourceManager;
}

namespace tarnwick::velto::framework::ui {

class SebSetBase {
public:
    struct Record {
        int32_t seb_ = 0;
        int32_t speed_ = 1;  // steps for each frame
        int32_t dir_ = -1;
        int32_t group_ = -1;
        Array<int32_t> option_;
    };

    virtual ~SebSetBase() = default;
    virtual Ref<teskel::ui::ResourceManager> GetResource() const = 0;

protected:
    // For constructors. A set that is added again replaces its record.
    void BeginGroup() { group_ = groupCount_++; }
    void EndGroup() { group_ = -1; }
    void Add(int32_t seb, int32_t speed, int32_t dir, const Array<int32_t>& option = nullptr);

private:
    template <class T>
    friend class SebSet;

    const Record& RecordOf(int32_t seb) const;  // one without group and direction for a set that has none
    bool AreOnePose(int32_t seb1, int32_t seb2) const;
    int32_t Turned(int32_t seb, int32_t dir) const;
    int32_t FrameAt(int32_t seb, int32_t steps, bool loop) const;
    int32_t FramesOf(int32_t seb) const;
    int32_t DirAt(int32_t seb, int32_t frame) const;
    bool Has(int32_t seb) const;

    std::vector<std::optional<Record>> records_;  // by set
    int32_t groupCount_ = 0, group_ = -1;
};

template <class T>
class SebSet : public SebSetBase {
public:
    static const SebSetBase& GetInstance() {
        static const T instance;
        return instance;
    }

    // The set itself where its pose has no such direction.
    static int32_t GetSeb(int32_t seb, int32_t dir) { return GetInstance().Turned(seb, dir); }
    static void GetSeb(int32_t seb, int32_t frame, int32_t& dstSeb, int32_t& dstFrame, int32_t dir,
                       bool loop) {
        dstSeb = GetSeb(seb, dir);
        dstFrame = GetFrame(dstSeb, frame, loop);
    }
    static bool CheckGroup(int32_t seb1, int32_t seb2) { return GetInstance().AreOnePose(seb1, seb2); }

    // The frame that is shown after so many steps.
    static int32_t GetFrame(int32_t seb, int32_t frame, bool loop = true) {
        return GetInstance().FrameAt(seb, frame, loop);
    }
    static int32_t GetSpeed(int32_t seb) { return GetInstance().RecordOf(seb).speed_; }
    static int32_t GetLength(int32_t seb) { return GetInstance().FramesOf(seb) * GetSpeed(seb); }  // in steps

    // -1 where there is none. A mirrored frame faces another way.
    static int32_t GetDir(int32_t seb, int32_t frame = 0) { return GetInstance().DirAt(seb, frame); }
    static int32_t GetOption(int32_t seb, int32_t index) {
        const Array<int32_t>& option = GetInstance().RecordOf(seb).option_;
        return option.IsNull() ? -1 : option[index];
    }
};

}  // namespace tarnwick::velto::framework::ui
