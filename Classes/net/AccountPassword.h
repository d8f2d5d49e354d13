// How the password of a guest account is stored and sent: enciphered for its account id, as text.
#pragma once

#include <string>

namespace LQuindle {

constexpr std::size_t kMaxPassword = 9; // what is longer would be cut

std::string encodePassword(const std::string& id, const std::string& password); // empty: not possible
std::string decodePassword(const std::string& id, const std::string& encoded);

}
