#pragma once

#include <filesystem>
#include <functional>
#include <memory>

struct evp_pkey_st;

using PrivateKey = std::shared_ptr<evp_pkey_st>;

// The key that a file holds. The first to ask makes it, and all who ask get the same. The file is
// there whole or not at all, whatever happens meanwhile, and only its owner can read it.
PrivateKey LoadPrivateKey(
    const std::filesystem::path& file, const std::function<PrivateKey()>& make);
