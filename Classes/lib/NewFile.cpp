/*
 * Collects the data in a ".part" file and renames it over the target on commit.
 */
#include "lib/NewFile.h"

NewFile::NewFile(std::string target)
    : target_(std::move(target))
    , temporary_(target_ + ".part")
    , file_(target_.empty() || target_.back() == '/' ? nullptr : std::fopen(temporary_.c_str(), "wb"))
{
}

bool NewFile::write(const void* data, std::size_t size)
{
    // One failed write makes all later ones fail too.
    whole_ = whole_ && file_ && std::fwrite(data, 1, size, file_) == size;
    return whole_;
}

bool NewFile::commit()
{
    if (!file_)
        return false;
    // fclose writes out what is still buffered and can fail; it stands first so that it runs even
    // after a failed write.
    whole_ = std::fclose(file_) == 0 && whole_;
    file_ = nullptr;
    if (whole_ && std::rename(temporary_.c_str(), target_.c_str()) == 0)
        return true;
    std::remove(temporary_.c_str());
    return false;
}

void NewFile::discard()
{
    // After a commit there is nothing left to discard.
    if (!file_)
        return;
    std::fclose(file_);
    file_ = nullptr;
    std::remove(temporary_.c_str());
}
