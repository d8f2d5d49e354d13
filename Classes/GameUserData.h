// The packaged "UserGameData.xml": what this build offers and which servers it talks to.
#pragma once

#include <optional>
#include <pugixml.hpp>
#include <string>
#include <vector>

class GameUserData {
public:
    GameUserData();

    bool has(const char* element) const { return !root().child(element).empty(); }
    std::optional<std::string> value(const char* element) const; // nothing: the element is missing
    std::vector<std::string> list(const char* element) const;

    struct Address {
        std::string host;
        std::uint16_t port = 0;
    };
    std::optional<Address> frontServer(const std::string& region) const;

    std::string regionName(const std::string& region) const; // as players read it; empty: not offered
    std::string liveServer(const std::string& region) const; // the host that players use; empty: there is none

    // What the attribution service calls an event ("Login", "LevelUp6"); empty: this build doesn't report it.
    std::string attributionToken(const char* event) const
    {
        return root().child("ATTRIBUTION").attribute(event).value();
    }

private:
    pugi::xml_node root() const { return document_.child("ROOT"); }

    pugi::xml_document document_;
};
