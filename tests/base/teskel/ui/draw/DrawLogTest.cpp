/*
 * Records a few draw calls and meshes and checks the text that WriteDrawLogs() hands to the sink:
 * nothing before anything is recorded, and afterwards one report although it is called twice.
 */
#include "base/teskel/ui/draw/DrawLog.h"

#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/Log.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using util::Log;

TEST(DrawLogTest, WritesWhatWasRecordedOnce) {
    std::string log;
    host::SetLogSink([&](std::string_view line) { log += line; });
    common::cfg::Config::PRINT = true;
    WriteDrawLogs();
    EXPECT_EQ(log, "");

    Log::StartLogDrawCall();
    Log::AddLogDrawCall(u"tree", 12);
    Log::AddLogDrawCall(u"gate", 3);
    Log::StartLogMesh();
    Log::AddLogMesh(u"tree", 1, 2, 5);
    Log::AddLogMesh(u"gate", 3, 4, 9.5f);
    Log::AddLogMesh(u"tree", 5, 6, 5);
    Log::AddLogMesh(u"gate", 7, 8, 5);
    WriteDrawLogs();
    WriteDrawLogs();
    // 12 and 3 make the 15 calls. Meshes of equal name and number share a line, so tree lists two
    // points behind its 5, while gate needs two lines.
    EXPECT_EQ(log,
              "========== DrawCallLog ==========\ncalls [15]\n[ 3] gate\n[12] tree"
              "========== Mesh ==========\n[9.5] gate (3,4)\n[5] tree (1,2)(5,6)\n[5] gate (7,8)");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
