/*
 * Loads a pack of thirty images on a second thread while the test thread plays the UI thread, and
 * checks that the loader hands its work over in many portions, not in one.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "base/java/io/InputStream.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "host/Thread.h"
#include "host/drawing/PictureFile.h"

namespace tarnwick::velto::teskel::ui {
namespace {

TEST(ResourceManagerThreadTest, TheUiThreadDrawsWhileAnotherOneLoads) {
    constexpr int32_t kImages = 30, kSide = 64;
    IApplication::SetUiThread();
    const host::Picture picture{kSide, kSide, std::vector<int32_t>(kSide * kSide, -1)};
    util::JarWriter pack;
    ResourceList list;
    for (int32_t i = 0; i < kImages; i++)
        list.Add(i, u"a.png");
    pack.Add(u"img.inf", list.ToText());
    pack.Add(u"a.png", host::WritePng(picture));

    const int32_t yieldTime = ResourceManager::YieldTime();
    // The yield time is a static setting, so the value read before is put back at the end for
    // whatever runs later.
    ResourceManager::SetYieldTime(0);  // after each image
    const auto folder = New<ResourceManager>();
    std::atomic<bool> isDone = false;
    java::lang::JThread([&] {
        folder->Load(pack.ToByteArray());
        isDone = true;
    }).Start();
    int32_t pauses = 0;
    while (!isDone) {
        // A round that runs several methods counts as one pause, which is why 15 pauses are enough
        // for 30 images.
        if (IApplication::ExecuteUIMethods() > 0) pauses++;
        java::lang::JThread::Sleep(1);  // draws a frame
    }
    // The flag is set inside the thread's body, so the thread may not have ended yet.
    host::Thread::JoinAll();
    ResourceManager::SetYieldTime(yieldTime);
    EXPECT_GE(pauses, kImages / 2);
    EXPECT_EQ(folder->GetProgNow(), kImages);
    EXPECT_EQ(folder->img[kImages - 1]->GetWidth(), kSide);
    folder->Dispose();
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
