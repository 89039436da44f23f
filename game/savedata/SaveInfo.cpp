#include "game/savedata/SaveInfo.h"

#include "base/teskel/util/stream/StreamUtil.h"
#include "game/S.h"
#include "game/ui/HotelTime.h"

namespace tarnwick::savedata {

using velto::teskel::util::StreamUtil;

SaveInfo SaveInfo::OfCurrentGame(int32_t slot) {
    const main::GameCalender now = ui::HotelTime::Calender();
    SaveInfo info(slot);
    info.date_ = ((now.Year() * 100 + now.Month()) * 100 + now.Hour()) * 100 + now.Minute();
    info.name_ = S::strName();
    info.money_ = S::Money();
    info.points_ = S::Point();
    info.avatar_ = S::Avatar();
    info.rank_ = S::Rank();
    return info;
}

void SaveInfo::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteLong(stream, date_);
    StreamUtil::WriteString(stream, name_);
    StreamUtil::WriteLong(stream, money_);
    StreamUtil::WriteLong(stream, points_);
    StreamUtil::WriteInt(stream, avatar_);
    StreamUtil::WriteInt(stream, rank_);
}

void SaveInfo::Deserialize(java::io::InputStream& stream) {
    date_ = StreamUtil::ReadLong(stream);
    name_ = StreamUtil::ReadString(stream);
    money_ = StreamUtil::ReadLong(stream);
    points_ = StreamUtil::ReadLong(stream);
    avatar_ = StreamUtil::ReadInt(stream);
    rank_ = StreamUtil::ReadInt(stream);
}

}  // namespace tarnwick::savedata
