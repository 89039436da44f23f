// What a facility model saves behind its fields: its stock, the items used on it, and its goods.
#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"
#include "game/data/facilities/ChipModel.h"

namespace tarnwick::data {

using velto::teskel::util::StreamUtil;

namespace {

// The count of the stock is saved in a signed byte. This value means that it didn't fit, and that the full
// count follows.
constexpr int32_t kLongStock = INT8_MIN;

void WriteStock(java::io::OutputStream& stream, const std::vector<ChipModel::Stock>& stocks) {
    const auto count = static_cast<int32_t>(stocks.size());
    StreamUtil::WriteByte(stream, count > INT8_MAX ? kLongStock : count);
    if (count > INT8_MAX) StreamUtil::WriteInt(stream, count);
    for (const ChipModel::Stock& stock : stocks) {
        StreamUtil::WriteInt(stream, stock.Number);
        StreamUtil::WriteString(stream, stock.Name);
        StreamUtil::WriteLong(stream, stock.Date);
    }
}

std::vector<ChipModel::Stock> ReadStock(java::io::InputStream& stream) {
    std::vector<ChipModel::Stock> stocks;
    int32_t count = StreamUtil::ReadByte(stream);
    if (count == kLongStock) count = StreamUtil::ReadInt(stream);
    for (; count > 0; count--) {
        const int32_t number = StreamUtil::ReadInt(stream);
        const String name = StreamUtil::ReadString(stream);
        stocks.emplace_back(number, StreamUtil::ReadLong(stream), name);
    }
    return stocks;
}

}  // namespace

void ChipModel::OnSerialize(OutputStream& stream) {
    StreamUtil::WriteBoolean(stream, IsStock());
    if (IsStock()) WriteStock(stream, stocks_);
    StreamUtil::WriteInt(stream, static_cast<int32_t>(itemUseNum_.size()));
    for (const ItemUse& use : itemUseNum_) {
        StreamUtil::WriteInt(stream, use.Item);
        StreamUtil::WriteInt(stream, use.Uses);
    }
    if (HasGoods()) WriteGoods(stream);
}

void ChipModel::OnDeserialize(InputStream& stream) {
    constexpr int32_t kMostGoodsSlots = 10;
    goodsSlotNum_ = std::clamp(goodsSlotNum_, 0, kMostGoodsSlots);
    stocks_ = StreamUtil::ReadBoolean(stream) ? ReadStock(stream) : std::vector<Stock>();
    itemUseNum_.clear();
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--)
        itemUseNum_.push_back({StreamUtil::ReadInt(stream), StreamUtil::ReadInt(stream)});
    if (HasGoods()) ReadGoods(stream);
    // A newer table may let the player have this model from the start.
    if (state_ == STATE_UNFINDED && (Check(FLAG_INIT) || firstHaveNum_ > 0)) state_ = STATE_FINDED;
}

void ChipModel::WriteGoods(OutputStream& stream) const {
    std::vector<int32_t> found;
    for (int32_t i = 0; i < goods_.Length(); i++)
        if (goodsFind_[i]) found.push_back(goods_[i]);
    StreamUtil::WriteArray(stream, Ints::Of(found));
    StreamUtil::WriteInt(stream, bestGoodsQuality_);
    StreamUtil::WriteArray(stream, Ints2::Of(goodsLog_));
}

void ChipModel::ReadGoods(InputStream& stream) {
    goodsFind_ = Bools(goods_.Length());
    for (const int32_t goods : ReadInts(stream))
        SetGoodsFind(goods);
    bestGoodsQuality_ = StreamUtil::ReadInt(stream);
    goodsLog_.clear();
    for (int32_t left = StreamUtil::ReadInt(stream); left > 0; left--)
        goodsLog_.push_back(ReadInts(stream));
}

}  // namespace tarnwick::data
