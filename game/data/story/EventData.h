// A script of the story. A rule runs it by its id, or it starts by itself when its conditions are met.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class EventData : public BaseDataOf<EventData> {
public:
#define FIELDS "game/data/story/EventData.def"
#include "game/data/Members.inc"

    static inline std::vector<EventData*> autoEvents_;  // with terms
    static void OnLoadAll();

    // `text` replaces the "<0>" in its talks, and `argi` has the values of $0, $1 … in its script. Without
    // `chara`, the speaker doesn't change.
    void Execute(int32_t chara, const String& text, const Ints& argi);
    void Execute(const String& text, const Ints& argi);
    // Runs it only if it hasn't run before. Returns whether it did.
    bool CheckAndExecute(int32_t chara, const String& text, const Ints& argi);
    bool CheckAndExecute(const String& text, const Ints& argi);
    void Kill();  // from then on it counts as run, and what is left of it is never shown

    // Who speaks in it. The secretary is only returned if nobody else does; -1 if it names no speaker.
    int32_t GetCharacter() const;
};

}  // namespace tarnwick::data
