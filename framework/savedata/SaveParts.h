// What the save manager asks of the rest of the framework, beside the game's own blocks. Each owner installs
// itself when the system starts; an absent one has nothing to save. All of it runs on the UI thread.
#pragma once

namespace tarnwick::velto::framework::savedata {

// Announcements that still wait to be shown.
class SavedMessages {
public:
    virtual ~SavedMessages() = default;

    virtual void Clear() {}
};

class SaveParts {
public:
    static SavedMessages& Messages() { return *messages_; }

    // Null takes it out again.
    static void Install(SavedMessages* messages) { messages_ = messages ? messages : &noMessages_; }

private:
    static inline SavedMessages noMessages_;
    static inline SavedMessages* messages_ = &noMessages_;
};

}  // namespace tarnwick::velto::framework::savedata
