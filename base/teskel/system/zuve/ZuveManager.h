// Opens the chat and the rankings of an outside social app, by way of the companion app. A game that takes
// part derives from it and supplies its scores. UI thread only.
#pragma once

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/secure/XString.h"

namespace tarnwick::velto::teskel::system::zuve {

class ZuveManager : public Object {
public:
    static constexpr int32_t TYPE_CHAT = 0, TYPE_RANKING = 1;

    static ZuveManager* GetInstance() { return instance_.Get(); }  // null in a game that has none

    bool IsEnabled() const { return IsGlobal() || country_ == String(u"JP"); }
    void Open(int32_t type, int64_t number) const;  // saves everything first
    Bytes WriteSendData(int32_t type, int64_t number) const;

protected:
    ZuveManager();

    virtual bool IsGlobal() const = 0;  // also outside Japan
    virtual Array<Array<int64_t>> GetScoreList() const = 0;

    static inline Ref<ZuveManager> instance_;

private:
    const secure::XString country_;
};

}  // namespace tarnwick::velto::teskel::system::zuve
