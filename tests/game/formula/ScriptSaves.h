// Saves that hold the tables and the scripts that wait, and no airport around them.
#pragma once

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "framework/script/ScriptEngine.h"
#include "game/savedata/SlotManager.h"

namespace tarnwick::formula {

class ScriptSaves : public savedata::SlotManager {
    using ScriptEngine = velto::framework::script::ScriptEngine;

    static constexpr int32_t kBlock = savedata::SaveData::SAVEB_SCRIPT_ENGINE;

    Bytes OnPack(int32_t binId) override {
        java::io::ByteArrayOutputStream stream;
        if (binId == kBlock) ScriptEngine::instance().Serialize(stream);
        return stream.ToByteArray();
    }
    void OnLoadGame() override {
        java::io::ByteArrayInputStream stream(Save()->bins()[kBlock]);
        ScriptEngine::instance().Deserialize(stream);
    }
};

}  // namespace tarnwick::formula
