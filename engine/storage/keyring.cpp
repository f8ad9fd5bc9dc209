/*
 * Keeps secrets in the keyring of the desktop through libsecret, each found by its folder and name
 * together. Where the header is missing at build time, IsThere is false, Get gives nothing and Set
 * keeps nothing, so callers ask IsThere first.
 */
#include "engine/storage/keyring.h"

#if __has_include(<libsecret/secret.h>)
#include <libsecret/secret.h>

#include <stdexcept>

namespace {

// Two programs may keep the same name in different folders.
const SecretSchema schema{
    "engine.storage",
    SECRET_SCHEMA_NONE,
    {{"folder", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"name", SECRET_SCHEMA_ATTRIBUTE_STRING}},
};

// Turns an error of the library into an exception. The message is copied first, because it is
// freed with the error.
void Check(GError* error) {
    if (!error) return;
    const std::string message = error->message;
    g_error_free(error);
    throw std::runtime_error("the keyring does not answer: " + message);
}

}  // namespace

// Stores a probe and reads it back, which shows that both ways work. The probe stays in the
// keyring.
bool Keyring::IsThere() {
    try {
        Set("", "probe", "probe");
        return Get("", "probe") == "probe";
    } catch (const std::exception&) {
        return false;
    }
}

std::string Keyring::Get(const std::string& folder, const std::string& name) {
    GError* error = nullptr;
    char* found = secret_password_lookup_sync(&schema, nullptr, &error, "folder", folder.c_str(), "name",
                                              name.c_str(), nullptr);
    Check(error);
    // Null without an error means that there is no such entry.
    std::string secret = found ? found : "";
    secret_password_free(found);
    return secret;
}

void Keyring::Set(const std::string& folder, const std::string& name, const std::string& secret) {
    GError* error = nullptr;
    // An entry with the same folder and name is replaced. The name is also the label that the user
    // sees in the keyring.
    secret_password_store_sync(&schema, SECRET_COLLECTION_DEFAULT, name.c_str(), secret.c_str(), nullptr,
                               &error, "folder", folder.c_str(), "name", name.c_str(), nullptr);
    Check(error);
}

#else

bool Keyring::IsThere() { return false; }
std::string Keyring::Get(const std::string&, const std::string&) { return ""; }
void Keyring::Set(const std::string&, const std::string&, const std::string&) {}

#endif
