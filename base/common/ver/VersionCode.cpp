/*
 * Keeps a stack of versions in force, so that code reading a block can ask which version wrote it.
 * Opening an input stream reads the number at the front and pushes it; closing pops it. With
 * latest 3, a block of version 1 makes Version() 1 until it is closed. Nested streams must close
 * in reverse order, since Pop() removes whatever is on top.
 */
#include "base/common/ver/VersionCode.h"

#include "base/teskel/util/pack/JarInflater.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::common::ver {

using teskel::util::StreamUtil;

VersionCode& VersionCode::Push(int32_t version) {
    queue_.push_back(version);
    return *this;
}

void VersionCode::Pop() {
    if (!queue_.empty()) queue_.pop_back();
}

VersionOutputStream VersionCode::OpenWrite() const {
    return VersionOutputStream(*this);
}

VersionInputStream VersionCode::OpenRead(const Bytes& data) {
    // Built directly in the caller's variable; a copy would pop the version a second time.
    return VersionInputStream(data, *this);
}

Ref<VersionInputStream> VersionCode::OpenRead(teskel::util::JarInflater& jar, const String& file) {
    return jar.Exist(file) ? New<VersionInputStream>(jar.GetData(file), *this) : nullptr;
}

VersionOutputStream::VersionOutputStream(const VersionCode& version) {
    StreamUtil::WriteInt(*this, version.Version());
}

VersionInputStream::VersionInputStream(const Bytes& data, VersionCode& version)
    : ByteArrayInputStream(data), version_(&version) {
    const int32_t stored = StreamUtil::ReadInt(*this);
    // Checked before Push(), because no destructor runs to pop the version when a constructor
    // throws.
    if (stored > version.Latest()) {
        throw Exception(
            u"書き込まれているバージョンが新しすぎるため読み込めません。アップデートが必要です。"
            u"データバージョン[" +
            String::Of(stored) + u"] > アプリバージョン[" + String::Of(version.Latest()) + u"]");
    }
    version.Push(stored);
}

void VersionInputStream::Close() {
    if (version_) version_->Pop();
    // Makes a second Close(), such as the destructor's, pop nothing.
    version_ = nullptr;
    ByteArrayInputStream::Close();
}

}  // namespace tarnwick::velto::common::ver
