// The title screen with a front or game server of the test's own at the other end.
#pragma once

#include "engine/storage/Settings.h"
#include "game/system/start/StartLayer.h"
#include "lib/Edition.h"
#include "manager/EffectManager.h"

#include "ui/ScreenKit.h"

// Opens the title screen and plays the servers it talks to, feeding it hand-built packets instead
// of running a real server. The constructor enters the world and sets region and edition before
// any screen exists. Tests then open the title, build records with the writers below and hand them
// over through tell.
class TitleKit : public ScreenKit {
protected:
    TitleKit()
    {
        enterWorld();
        hub->setRegionString("us");
        setEdition("us");
        effects().init("Kelda/image/effect/", "Kelda/en/image/effect/", "s/");
    }

    static engine::Settings& kept() { return engine::settings(); }

    // Past its animation.
    void openTitle()
    {
        open<StartLayer, SCENE_START>();
        step(4);
    }
    // The title as on a second day: nothing is asked any more.
    void openTitleAgain()
    {
        // With both answers already kept, neither the picture quality popup nor the terms come up
        // in front of the title.
        kept().setInt("mode_agreement", 1);
        kept().setInt("sns_send_agreement", 1);
        openTitle();
    }

    // The address and port lead back to the test's own server, so a chosen record can really be
    // called. One record takes 147 bytes.
    PacketWriter serverRecord(int number, const char* name, int players, bool isRecommended = false, int state = 0)
    {
        PacketWriter out;
        out.u8(0).u16(static_cast<std::uint16_t>(number)).zeros(3);
        out.u16(static_cast<std::uint16_t>(players)).u16(100).u8(1).u8(static_cast<std::uint8_t>(state)).u8(0);
        out.u8(isRecommended).text(name, 32).text("127.0.0.1", 65).u16(server.port);
        return out.i32(0).i32(0).zeros(26);
    }
    static PacketWriter characterRecord(int server, std::int64_t number, const char* name, int level)
    {
        PacketWriter out;
        out.i16(static_cast<std::int16_t>(server)).i64(number).text(name, 32);
        return out.i16(static_cast<std::int16_t>(level)).zeros(16);
    }
    // The count goes into one byte, so a list can hold at most 255 records.
    static PacketWriter listOf(const std::vector<PacketWriter>& records)
    {
        PacketWriter out;
        out.u8(static_cast<std::uint8_t>(records.size()));
        for (const PacketWriter& record : records)
            out.raw(record.data(), record.size());
        return out;
    }
    // Characters come before servers, and an empty character list is still sent, with a count of
    // 0.
    void tellServers(const std::vector<PacketWriter>& servers, const std::vector<PacketWriter>& characters = {})
    {
        tell(20);
        tell(21, listOf(characters));
        tell(23);
        tell(24, listOf(servers));
        tell(25);
    }

    Node* view() { return layer().getView(); }
    std::string viewText(ui::Path path) { return ui::textAt(view(), path); }
    // A path that leads nowhere counts as not shown, so a mistyped path also satisfies
    // EXPECT_FALSE.
    bool isViewShown(ui::Path path)
    {
        const Node* node = ui::find(view(), path);
        return node && node->visibleInTree();
    }
};
