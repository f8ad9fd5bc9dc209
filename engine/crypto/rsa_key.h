#pragma once

#include <memory>
#include <string>
#include <string_view>

struct evp_pkey_st;

/// An RSA key, with PKCS #1 v1.5 padding. Whoever has only the public half can encrypt.
class RsaKey {
public:
    static RsaKey Make(int bits);
    /// Big-endian numbers.
    static RsaKey FromPublic(std::string_view modulus, std::string_view exponent);

    std::string Modulus() const;
    std::string Exponent() const;

    std::string Encrypt(std::string_view data) const;
    std::string Decrypt(std::string_view data) const;

private:
    explicit RsaKey(evp_pkey_st* key);

    std::shared_ptr<evp_pkey_st> key_;
};
