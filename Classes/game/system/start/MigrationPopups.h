// A player who signs in with a service that is new to the device may move the account to it. The popups of that are one
// layout under many names; the name tells which account moves where.
#pragma once

#include "net/AccountRecords.h"

#include <optional>
#include <string>

struct MigrationPopup {
    E_ACCOUNT_TYPE from = ACCOUNT_GUEST; // or a service
    E_ACCOUNT_TYPE to = ACCOUNT_GUEST; // a service
    bool isError = false; // the move was refused

    std::string name() const;
    std::string cautionKey() const;
    std::string errorKey(const char* suffix) const;
};

std::optional<MigrationPopup> findMigrationPopup(const std::string& name);
