/*
 * Gives each thread the newest published State and replaces it through a changed copy. A reader
 * takes the lock only when the edition it saw last differs from the published one. During a change
 * InUse answers the changing thread with its draft; publishing the draft raises the edition, and
 * so the other threads fetch it when they next ask.
 */
#include "base/teskel/util/text/language/State.h"

#include <atomic>

#include "base/Finally.h"
#include "base/teskel/ui/text/TextLayout.h"

namespace tarnwick::velto::teskel::util::language {
namespace {

struct Published {
    std::mutex Lock;
    std::shared_ptr<const State> Newest = std::make_shared<State>();
    std::atomic<uint32_t> Edition = 1;
};

Published& GetPublished() {
    static Published published;
    return published;
}

struct OfThread {
    std::shared_ptr<const State> Seen;
    uint32_t Edition = 0;
    State* Draft = nullptr;  // while the thread changes what it sees
};
thread_local OfThread mine;

}  // namespace

const std::shared_ptr<const State>& State::InUse() {
    Published& published = GetPublished();
    if (mine.Edition != published.Edition && !mine.Draft) {
        const std::lock_guard lock(published.Lock);
        mine.Seen = published.Newest;
        mine.Edition = published.Edition;
    }
    return mine.Seen;
}

void State::Change(const std::function<void(State&)>& change) {
    // An inner change joins the outer draft and is published or dropped with it.
    if (mine.Draft) return change(*mine.Draft);

    const auto draft = std::make_shared<State>(*InUse());
    // A cache of its own, so that answers in the old language aren't found in the new State.
    draft->Cache = std::make_shared<TranslateCache>();
    mine = {.Seen = draft, .Draft = draft.get()};
    // Also after an error: the thread forgets the draft and fetches the newest State at its next
    // InUse.
    const Finally lookAgain([] { mine = {}; });
    change(*draft);
    ui::TextLayout::ClearCache();  // and with it what was translated on the way

    Published& published = GetPublished();
    const std::lock_guard lock(published.Lock);
    published.Newest = draft;
    ++published.Edition;
}

}  // namespace tarnwick::velto::teskel::util::language
