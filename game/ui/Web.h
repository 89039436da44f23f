// The maker's score service: its addresses, and the answers, for which a worker thread waits. A field with a
// null value is left out. Values are put into the address as they are, so they must not come from the player.
#pragma once

#include "base/Array.h"

namespace tarnwick::ui {

class Web {
public:
    static String CgiRegistURL(const String& cm, const String& r);
    static String CgiRegistScoreURL(const String& m, const String& s, const String& r);
    static String CgiGetScoreURL(const String& m);
    static String CgiRankingURL(const String& m, const String& r, const String& p);

    static Bytes CgiRegist(const String& cm, const String& r);  // with the game's version as a further line
    static Bytes CgiRegistScore(const String& m, const String& s, const String& r);
    static Bytes CgiGetScore(const String& m);
    static Bytes CgiRanking(const String& m, const String& r, const String& p);

    static String MakeQuery(const String& query, const String& param) {
        return param.IsNull() ? u"" : query + param;
    }
};

}  // namespace tarnwick::ui
