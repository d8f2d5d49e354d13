/*
 * Keeps named hide switches in a map and answers whether a name is hidden.
 */
#include "data/ContentsHideInfoMgr.h"

#include "data/Lookup.h"
#include "data/TableReader.h"

bool CContentsHideInfoMgr::load(const char* file)
{
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        std::string name;
        bool hide = false;
        r.read("name", name);
        r.read("hide", hide);
        // Assignment lets the last row win when a name is repeated.
        m_hidden[name] = hide;
    });
}

bool CContentsHideInfoMgr::isContentsHide(const std::string& name, bool defaultValue) const
{
    const bool* hidden = entryOf(m_hidden, name);
    return hidden ? *hidden : defaultValue;
}
