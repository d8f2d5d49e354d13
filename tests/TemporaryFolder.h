/*
 * Gives a test a folder on disk, to which the names in write(), read() and has() are relative. The
 * destructor removes it with its content, so copying is forbidden: two owners would remove the
 * same folder.
 */
#pragma once

#include "Places.h"

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdlib.h>
#include <string>

// An empty folder of a test's own that goes away with it.
class TemporaryFolder {
public:
    TemporaryFolder()
    {
        std::string name = (std::filesystem::temp_directory_path() / "game-test-XXXXXX").string();
        // mkdtemp() replaces the six X in place, so it needs a buffer that it may change.
        path_ = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path_); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::string operator/(const std::string& name) const { return path_ + "/" + name; }

    void write(const std::string& name, const std::string& content) const
    {
        std::filesystem::create_directories(std::filesystem::path(*this / name).parent_path());
        std::ofstream(*this / name, std::ios::binary) << content;
    }
    // A file that can't be opened reads as empty; has() tells whether it exists.
    std::string read(const std::string& name) const
    {
        std::ostringstream content;
        content << std::ifstream(*this / name, std::ios::binary).rdbuf();
        return content.str();
    }
    bool has(const std::string& name) const { return std::filesystem::exists(*this / name); }

private:
    std::string path_;
};
