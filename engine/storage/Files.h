// Files by name along the search paths: patched ones hide packaged ones. Reading works from any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

class Files {
public:
    void setPackageRoot(const std::string& folder); // where the program's own "res" and "src" are
    const std::string& packageRoot() const;
    void setWritableFolder(const std::string& folder);
    std::string writableFolder() const; // ends in "/"
    void setSearchPaths(const std::vector<std::string>& folders); // first hit wins; the package root comes last
    std::vector<std::string> searchPaths() const;

    std::string fullPath(const std::string& name) const; // empty when missing
    bool exists(const std::string& name) const { return !fullPath(name).empty(); }
    bool folderExists(const std::string& path) const;
    std::optional<std::vector<std::uint8_t>> read(const std::string& name) const; // nothing: missing
    std::string readText(const std::string& name) const;                         // empty: missing
    bool write(const std::string& path, std::span<const std::uint8_t> bytes);    // whole or not at all
    bool write(const std::string& path, const std::string& text);
    bool remove(const std::string& path);
    bool makeFolder(const std::string& path);
    bool removeFolder(const std::string& path); // with all in it
    void purgeLookup(); // after files came or went without us
    std::uint64_t changes() const; // grows when a file may have changed

    struct State;

private:
    friend Files& files();
    Files();
    State* state_;
};

Files& files();

} // namespace engine
