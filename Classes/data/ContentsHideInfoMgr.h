#pragma once

#include <map>
#include <string>

// Feature switches by name: contents and buttons that this data version hides.
class CContentsHideInfoMgr {
public:
    virtual ~CContentsHideInfoMgr() = default;

    bool load(const char* file);
    bool isContentsHide(const std::string& name, bool defaultValue) const;
    void clearAll() { m_hidden.clear(); }

private:
    std::map<std::string, bool> m_hidden;
};
