/*
 * Builds the table of setting names and values that the game lays over the library's
 * configuration. The whole table comes from one function, which fills it on the first call and
 * hands out the same one from then on.
 */
#include "game/cfg/MyConfig.h"

namespace tarnwick::cfg {

// The caller gets a reference to a function-local static, so it stays valid until the program ends
// and nobody has to free it.
const MyConfig::GameValues& MyConfig::Values() {
    // Built once, at the first call. LOAD_ATLAS and CREATE_ATLAS are read at that moment, so
    // whoever wants other values here has to set them before anything asks for the table.
    static const GameValues values = {
        {u"APPLI_TYPE", APPLITYPE_ANDROID},
        {u"APPLI_VERSION", kVersion},
        {u"PID", 163},
        {u"APPLI_NAME", u"tarnwick"},
        {u"APPLI_TITLE", u"Tarnwick"},
        {u"OUTPUT_CSV_NAME", u"Tarnwick"},
        {u"REGIST_ENABLE", true},
        {u"REGIST_WAIT", 1},

        {u"DEBUG", false},
        {u"PTW", false},
        {u"PRINT", false},
        {u"TESKEL_EDITOR", false},
        {u"SHOW_DEBUG", false},
        {u"SHOW_FPS", false},
        {u"FPS_UNLIMITED", false},
        {u"DEBUG_SLOW", false},
        {u"DEBUG_FAST", false},
        {u"DEBUG_MONEYUP", false},
        {u"DEBUG_CMD", false},
        {u"DEBUG_CMD_DEV", false},
        {u"DEBUG_UID", true},
        {u"UID", u"NOCARRIERUID"},
        {u"COUNT_ENABLE", false},
        {u"USE_UNUSE_CHECK", false},
        {u"SHOW_GUIDEPOINT", false},
        {u"MUTE_SE", false},
        {u"NUMPADCONTROL", true},
        {u"AD_UNIT_ID", u""},
        {u"TRACE_URL", true},
        {u"BUILD_TIMESTAMP", u"26/1/21 18:16"},

        {u"FULLSCREEN", false},
        {u"LOWDEPTH_TEST", true},
        {u"FAST_LOADER", true},
        {u"FAST_BRIGHTNESS", true},
        {u"LOCALIZE_FONT_SCALE", true},
        {u"FORM_LANGUAGESELECT", true},
        {u"ADMOB_ENABLE", false},
        {u"AD_SIZE", 0},
        {u"ICLOUD", false},
        {u"HTTPS", true},

        {u"LANGUAGE", -1},
        {u"LANG_HI_ENABLE", false},
        {u"LANG_TR_ENABLE", false},
        {u"LANG_RU_ENABLE", false},
        {u"LANG_PT_ENABLE", false},
        {u"LANG_ES_ENABLE", false},
        {u"LANG_IT_ENABLE", false},

        {u"LOAD_ATLAS", LOAD_ATLAS},
        {u"CREATE_ATLAS", CREATE_ATLAS},
    };
    return values;
}

}  // namespace tarnwick::cfg
