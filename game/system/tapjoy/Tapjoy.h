// The free tickets that a player earns on an offer wall. They are counted here, in the preferences. The game
// comes without the advertisers' own library, so neither offers nor films can be shown. UI thread only.
#pragma once

#include "base/String.h"
#include "base/teskel/system/tapjoy/ui/ITapjoy.h"

namespace tarnwick::system::tapjoy {

class Tapjoy : public velto::teskel::system::tapjoy::ui::ITapjoy {
public:
    enum class OfferState : int32_t { None, Start, Failed, Disp };

    static constexpr char16_t PREFS_KEY[] = u"_Tapjoy";

    static Tapjoy* GetInstance() { return instance_; }  // the one that was made last; may be null
    ~Tapjoy() override;

    void Init();  // reads the balance, once
    void Quit() const;

    bool ShowOffers() { return Fail(); }
    bool ShowMovie() { return Fail(); }
    bool ShowFreeMovie() { return Fail(); }
    OfferState GetOfferState() const { return offerState_; }

    void CallBalance() override { Print(u"CallBalance"); }
    int32_t GetBalance() const { return balance_; }
    void AddBalance(int32_t add);
    void SubBalance(int32_t sub);  // down to 0

    // The names under which the advertisers know the game and its places for offers and films.
    const String key_, offerwallName_, movieName_, freeMovieName_;
    const bool movieOnly_;

protected:
    Tapjoy(const String& key, const String& offerwallName, bool log)
        : Tapjoy(key, offerwallName, nullptr, nullptr, log) {}
    Tapjoy(const String& key, const String& offerwallName, const String& movieName,
           const String& freeMovieName, bool log);

private:
    bool Fail();
    void Store(const String& operation, int32_t balance);
    void Print(const String& text) const;

    static inline Tapjoy* instance_ = nullptr;

    const bool log_;
    bool initialize_ = false;
    int32_t balance_ = 0;
    OfferState offerState_ = OfferState::None;
};

class MyTapjoy : public Tapjoy {
public:
    static constexpr char16_t SDK_KEY[] = u"", OFFEREALL_NAME[] = u"GetFreeTicket";

    static Tapjoy& GetInstance();  // made when there is none

    MyTapjoy() : Tapjoy(SDK_KEY, OFFEREALL_NAME, true) {}
};

}  // namespace tarnwick::system::tapjoy
