// The app's writable folder: packaged resources copied into it, patch archives unpacked into it, and the search
// paths that let its files win over packaged ones.
#pragma once

#include <string>

class WriteableFileSystem {
public:
    static void initializePath(const std::string& resourcePath, const std::string& writablePath,
        const std::string& zipFilePath, bool copyNeeded);
    static void setSearchPath();

    // A line of a file list names a file behind two characters that are skipped. Any thread.
    static bool copyfile(const char* packagedRoot, const char* writableRoot, const char* line);

    // Copies all of the packaged "filelist.txt"; false when this build's files are there already.
    static bool initializeData(const std::string& packagedRoot, const std::string& writableRoot);

    // The same, one file at a time; true when there are no more.
    static bool copyStep(int index);
    static void finalizeStep();
    static float getProgress();

    // 0, or the step that failed; see the table in the source.
    static int uncompress(const std::string& archive, const std::string& root);

    static bool createDirectory(const std::string& path);
    static void mkdir_recur(const std::string& path, unsigned short mode); // each part that ends in "/"
    static bool removeDirectory(const std::string& path);
    static bool delFile(const std::string& path);

    // Nothing counts as there: callers then make and write it.
    static bool DirectoryExists(const std::string&) { return false; }
    static bool FileExists(const std::string&) { return false; }

    static std::string m_strResourcePath;
    static std::string m_strWritablePath;
    static std::string m_strZipFilePath;
    static int m_iCurCount;
    static int m_iMaxCount;
    static bool m_bForceCopy;
    static std::string m_pFileContent; // the list that is being copied step by step
    static std::string strDisplayVersion;
};
