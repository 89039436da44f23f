// What one person says in a talk, and who speaks next.
#pragma once

#include "framework/data/ITalkData.h"
#include "game/data/Records.h"

namespace tarnwick::data {

class TalkData : public BaseDataOf<TalkData>, public velto::framework::data::ITalkData {
public:
#define FIELDS "game/data/story/TalkData.def"
#include "game/data/Members.inc"

    TalkData() {
        chara_ = next_ = -1;
    }

    const TalkData* GetNext() const override {
        return next_ == -1 ? nullptr : &Get(next_);
    }
    Texts GetText() const override {
        return text_;
    }
    Ref<velto::framework::ui::VfDataPack> GetChara() const override;  // a character or a tour
};

}  // namespace tarnwick::data
