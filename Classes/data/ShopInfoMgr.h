#pragma once

#include "data/ShopRecords.h"
#include "data/TableProperty.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

class CShopGoodsCandidate : public TableRecord {
    TABLE_PROPERTY(std::int32_t, getSlotId, setSlotId, m_slotId, 0)
    TABLE_PROPERTY(std::int16_t, getProbability, setProbability, m_probability, 0) // per mille
};

// One position of a shop: one of its candidates is drawn.
class CShopGoods : public TableRecord {
public:
    const CShopGoodsCandidate* getCandidate(int index) const { return entryAt(m_candidates, index); }
    const std::vector<CShopGoodsCandidate>& getCandidates() const { return m_candidates; }
    void pushCandidate(const CShopGoodsCandidate& candidate) { m_candidates.push_back(candidate); }
    void rescaleChances();
    void updateCandidate(int index, const CShopGoodsCandidate& candidate);

private:
    std::vector<CShopGoodsCandidate> m_candidates;
};

// What a shop offers to a range of player levels.
class CShopInfo : public TableRecord {
    TABLE_PROPERTY(std::int32_t, getId, setId, m_id, 0)
    TABLE_PROPERTY(std::int16_t, getMinUserLevel, setMinUserLevel, m_minUserLevel, 0)
    TABLE_PROPERTY(std::int16_t, getMaxUserLevel, setMaxUserLevel, m_maxUserLevel, 0)

    const CShopGoods* getShopGoods(int index) const { return entryAt(m_goods, index); }
    const std::vector<CShopGoods>& getGoods() const { return m_goods; }
    void pushGoods(CShopGoods goods) { m_goods.push_back(std::move(goods)); }
    void setDesc(const char* text);
    const std::string& getDesc() const { return m_desc; }

private:
    std::string m_desc;
    std::vector<CShopGoods> m_goods;
};

// All level ranges of one shop.
class CShopInfoGroup : public TableRecord {
public:
    // -1 for a text that names no shop.
    static int string2Type(const char* name);

    virtual std::uint8_t getType() const { return m_type; }
    virtual void setType(std::uint8_t type) { m_type = type > SHOP_TYPE_COUNT ? 255 : type; }

    const CShopInfo* findShopInfo(std::int32_t id) const { return entryOf(m_infos, id); }
    const CShopInfo* findShopInfoByLevel(int level) const;
    void setShopInfo(CShopInfo info);

private:
    std::uint8_t m_type = SHOP_NORMAL;
    std::map<std::int32_t, CShopInfo> m_infos;
};

// Which slots a shop offers, and with which chances.
class CShopInfoMgr {
public:
    virtual ~CShopInfoMgr() = default;

    // Each file names the shop that it fills.
    bool load(const char* fileName);
    void clearAll() { m_groups = {}; }

    const CShopInfoGroup* getShopInfoGroup(int type) const;
    // Draws one slot for each position of the shop; gives how many were written.
    int GetShopGoodsSlotIDList(int type, int level, std::int32_t* outIds, int maxIds) const;
    std::int32_t findItemPriceType(std::int32_t, std::int32_t) const { return 0; }

private:
    std::array<std::unique_ptr<CShopInfoGroup>, SHOP_TYPE_COUNT> m_groups;
};
