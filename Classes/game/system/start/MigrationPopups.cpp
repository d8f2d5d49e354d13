/*
 * Translates between a pair of accounts and the name of the popup that asks about the move. The
 * names of the questions are built once into a table of kTypes by kTypes, indexed by from * kTypes
 * + to; name() reads it forwards and findMigrationPopup searches it backwards. Names of errors are
 * not stored: they differ from the question only in "Error_" for "Caution_".
 */
#include "game/system/start/MigrationPopups.h"

#include "game/system/start/AccountProviders.h"

namespace {

constexpr std::size_t kTypes = 6;

std::string wordOf(E_ACCOUNT_TYPE type)
{
    const AccountProvider* provider = findProvider(type);
    return provider ? provider->word : "";
}

std::string nameOf(E_ACCOUNT_TYPE from, E_ACCOUNT_TYPE to, const char* kind)
{
    const std::string stored = wordOf(from);
    return wordOf(to) + kind + (stored.empty() ? "" : stored + "_") + "MigrationPopup.xml";
}

// The questions, by the account that moves and the one that it moves to.
const std::array<std::string, kTypes * kTypes>& migrationPopupNames()
{
    static const auto names = [] {
        std::array<std::string, kTypes * kTypes> all;
        for (const E_ACCOUNT_TYPE to : kProviders) {
            // A guest's moves fill the first row, which is read back as type 0. Pairs that are not
            // set here keep an empty name.
            all[to] = nameOf(ACCOUNT_GUEST, to, "Caution_");
            for (const E_ACCOUNT_TYPE from : kProviders)
                if (from != to)
                    all[from * kTypes + to] = nameOf(from, to, "Caution_");
        }
        return all;
    }();
    return names;
}

}

std::string MigrationPopup::name() const
{
    return isError ? nameOf(from, to, "Error_") : migrationPopupNames()[from * kTypes + to];
}

std::string MigrationPopup::cautionKey() const
{
    return "ui.PopupText.Caution." + wordOf(to) + "Migration";
}

std::string MigrationPopup::errorKey(const char* suffix) const
{
    return "ui.PopupText.Error." + wordOf(to) + wordOf(from) + "Migration" + suffix;
}

std::optional<MigrationPopup> findMigrationPopup(const std::string& name)
{
    const std::string error = "Error_";
    const std::size_t at = name.find(error);
    const bool isError = at != name.npos;
    const std::string question = isError ? std::string(name).replace(at, error.size(), "Caution_") : name;
    const auto& names = migrationPopupNames();
    const auto found = std::find(names.begin(), names.end(), question);
    // An empty name would match the first unused place of the table, so it is turned away.
    if (question.empty() || found == names.end())
        return std::nullopt;
    // Undoes the table's index: from 2 to 3 is stored at 2 * 6 + 3 = 15, and 15 / 6 gives 2, 15 %
    // 6 gives 3.
    const auto index = static_cast<std::size_t>(found - names.begin());
    return MigrationPopup{
        static_cast<E_ACCOUNT_TYPE>(index / kTypes), static_cast<E_ACCOUNT_TYPE>(index % kTypes), isError};
}
