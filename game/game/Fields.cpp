#include "game/game/Fields.h"

#include "base/teskel/type/Dir.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/type/PointF.h"

namespace tarnwick::game::saved {

void Fields::Skip(int32_t bytes) {
    if (in_) StreamUtil::Read(*in_, bytes);
}

void Fields::WhenLoaded(std::function<void()> task) const {
    if (in_) StreamUtil::AddFinalDeserialize([owner = owner_, task = std::move(task)] { task(); });
}

StreamUtil::VersionObject Fields::Part(int32_t version) {
    return out_ ? StreamUtil::WriteVersion(*out_, version) : StreamUtil::ReadVersion(*in_);
}

size_t Fields::Checked(int32_t count, int32_t bytesEach) const {
    Require(count >= -1 && count <= in_->Available() / bytesEach, u"a count beyond the end");
    return static_cast<size_t>(std::max(count, 0));
}

void Fields::Visit(int32_t& field) {
    out_ ? StreamUtil::WriteInt(*out_, field) : void(field = StreamUtil::ReadInt(*in_));
}

void Fields::Visit(int64_t& field) {
    out_ ? StreamUtil::WriteLong(*out_, field) : void(field = StreamUtil::ReadLong(*in_));
}

void Fields::Visit(bool& field) {
    out_ ? StreamUtil::WriteBoolean(*out_, field) : void(field = StreamUtil::ReadBoolean(*in_));
}

void Fields::Visit(float& field) {
    out_ ? StreamUtil::WriteFloat(*out_, field) : void(field = ReadFinite(*in_));
}

void Fields::Visit(velto::teskel::type::PointF& field) {
    out_ ? StreamUtil::WritePointF(*out_, field) : void(field = StreamUtil::ReadPointF(*in_));
}

void Fields::Visit(velto::teskel::type::FixedFloat& field) {
    out_ ? StreamUtil::WriteFixedFloat(*out_, field) : void(field = StreamUtil::ReadFixedFloat(*in_));
}

void Fields::Visit(Array<int32_t>& field) {
    out_ ? StreamUtil::WriteArray(*out_, field) : void(field = ReadIntArray(*in_));
}

void Fields::Byte(int32_t& field) {
    out_ ? StreamUtil::WriteByte(*out_, field) : void(field = StreamUtil::ReadByte(*in_));
}

void Fields::Short(int32_t& field) {
    out_ ? StreamUtil::WriteShort(*out_, field) : void(field = StreamUtil::ReadShort(*in_));
}

void Fields::Direction(int32_t& field) {
    Within(field, -1, velto::teskel::type::Dir::LEFT);
}

}  // namespace tarnwick::game::saved
