/*
 * Loads the packaged document once in the constructor and answers each question by looking up an
 * element or attribute under ROOT. pugixml returns empty nodes and attributes for what is missing,
 * so the chained lookups need no checks and end in an empty string.
 */
#include "GameUserData.h"

#include "GameContext.h"
#include "manager/StringManager.h"

GameUserData::GameUserData()
{
    GameContext::getXmlDocWithFile(&document_, "UserGameData.xml");
}

std::optional<std::string> GameUserData::value(const char* element) const
{
    const pugi::xml_node node = root().child(element);
    // Tells a missing element from an empty one: an element without a value attribute gives an
    // empty string, not nothing.
    return node ? std::optional<std::string>(node.attribute("value").value()) : std::nullopt;
}

std::vector<std::string> GameUserData::list(const char* element) const
{
    std::vector<std::string> parts;
    StringManager::getStringArray(root().child(element).attribute("value").value(), parts);
    return parts;
}

std::string GameUserData::regionName(const std::string& region) const
{
    // Region "KR" is looked up as element Server_KR.
    return root().child(("Server_" + region).c_str()).attribute("name").value();
}

std::string GameUserData::liveServer(const std::string& region) const
{
    return root().child("LIVE_SERVERS").attribute(region.c_str()).value();
}

std::optional<GameUserData::Address> GameUserData::frontServer(const std::string& region) const
{
    const auto port = [](const pugi::xml_attribute& attribute) {
        // A missing or unreadable port becomes 0.
        return static_cast<std::uint16_t>(attribute.as_uint());
    };
    // A general IP and PORT take precedence over the region's own server. Both must be there; one
    // alone is ignored.
    if (has("IP") && has("PORT"))
        return Address{*value("IP"), port(root().child("PORT").attribute("value"))};
    const pugi::xml_node server = root().child(("Server_" + region).c_str());
    if (!server)
        return std::nullopt;
    return Address{server.attribute("ip").value(), port(server.attribute("port"))};
}
