// One use of a property by a script, and the functions that carry it out. CustomFormula.cpp shows which
// function belongs to which property.
#pragma once

#include "framework/formula/FormulaValue.h"
#include "game/Announcements.h"
#include "game/formula/CustomArgs.h"
#include "game/ui/AppData.h"

namespace tarnwick::formula {

struct Call {
    int32_t operator[](int32_t index) const { return values[index].ToInt(); }
    int32_t Or(int32_t index, int32_t missing) const {
        return index < values.Length() ? (*this)[index] : missing;
    }
    int32_t Count() const { return Or(1, 1); }
    // The text with which the script was started.
    String Text() const { return args ? args->Replace : String(); }

    velto::framework::formula::FormulaValues values;
    CustomArgs* args;  // may be null
};

// ---- Speech.cpp
void Talk(const Call& call);
void SetTalkMode(const Call& call);
void ShowNews(const Call& call);
void ShowEventMessage(const Call& call);

// ---- Grants.cpp
void GrantFacility(const Call& call);
void GrantItem(const Call& call);
void GrantParts(const Call& call);
void GrantAircraft(const Call& call);
void GrantCity(const Call& call);
void GrantAirline(const Call& call);
void PutOnSale(const Call& call);
void GiveGift(const Call& call);
void Advertise(const Call& call);

// ---- Specials.cpp
void DoSpecial(const Call& call);

}  // namespace tarnwick::formula
