// encipher_scripts KEY SIGN FROM TO: writes every ".lua" file under FROM enciphered to the same place under TO.
#include "engine/script/ScriptEngine.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

namespace fs = std::filesystem;

namespace {

bool encipherFile(const fs::path& from, const fs::path& to, const std::string& key, const std::string& sign)
{
    std::ifstream in(from, std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(in), {});
    const std::string bytes = engine::encipherScript(text, key, sign);
    fs::create_directories(to.parent_path());
    std::ofstream out(to, std::ios::binary);
    return in && bytes.size() > sign.size() && out << bytes && out.flush();
}

} // namespace

int main(int count, char** arguments)
{
    if (count != 5 || !*arguments[1] || !*arguments[2]) {
        std::cerr << "usage: encipher_scripts KEY SIGN FROM TO\n";
        return 2;
    }
    const fs::path from = arguments[3];
    const fs::path to = arguments[4];
    try {
        for (const auto& entry : fs::recursive_directory_iterator(from)) {
            if (!entry.is_regular_file() || entry.path().extension() != ".lua")
                continue;
            const fs::path target = to / entry.path().lexically_relative(from);
            if (!encipherFile(entry.path(), target, arguments[1], arguments[2])) {
                std::cerr << "cannot encipher " << entry.path() << " to " << target << "\n";
                return 1;
            }
        }
    } catch (const fs::filesystem_error& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
    return 0;
}
