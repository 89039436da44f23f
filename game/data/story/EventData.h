// A script of the story. The rules run it by its id when its moment has come, or it starts by itself when its
// terms hold.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class EventData : public BaseDataOf<EventData> {
public:
#define FIELDS "game/data/story/EventData.def"
#include "game/data/Members.inc"

    static inline std::vector<EventData*> autoEvents_;  // with terms
    static void OnLoadAll();

    // `text` fills the "<0>" of its talks, and `argi` is what its script calls $0, $1 … Without `chara`,
    // whoever is the speaker stays so.
    void Execute(int32_t chara, const String& text, const Ints& argi);
    void Execute(const String& text, const Ints& argi);
    // Only when it hasn't run yet, which is the result.
    bool CheckAndExecute(int32_t chara, const String& text, const Ints& argi);
    bool CheckAndExecute(const String& text, const Ints& argi);
    void Kill();  // it counts as run, and what is left of it never comes

    // Who speaks in it, the secretary only when nobody else does; -1 when it names no speaker.
    int32_t GetCharacter() const;
};

}  // namespace tarnwick::data
