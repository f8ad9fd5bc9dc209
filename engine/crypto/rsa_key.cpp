#include "engine/crypto/rsa_key.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/rsa.h>

#include "engine/crypto/openssl.h"

namespace {

OpenSslPtr<BIGNUM> ToNumber(std::string_view bytes) {
    return {BN_bin2bn(Bytes(bytes.data()), static_cast<int>(bytes.size()), nullptr), BN_free};
}

std::string Part(EVP_PKEY* key, const char* name) {
    BIGNUM* number = nullptr;
    Check(EVP_PKEY_get_bn_param(key, name, &number), "reading an RSA key");
    const OpenSslPtr<BIGNUM> owned(number, BN_free);
    std::string bytes(BN_num_bytes(number), '\0');
    BN_bn2bin(number, Bytes(bytes.data()));
    return bytes;
}

using Step = int (*)(EVP_PKEY_CTX*, unsigned char*, std::size_t*, const unsigned char*, std::size_t);

std::string Run(EVP_PKEY* key, int (*begin)(EVP_PKEY_CTX*), Step step, std::string_view data,
                const char* name) {
    const OpenSslPtr<EVP_PKEY_CTX> context(EVP_PKEY_CTX_new(key, nullptr), EVP_PKEY_CTX_free);
    Check(begin(context.get()) == 1, name);
    Check(EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) == 1, name);
    std::string result(EVP_PKEY_get_size(key), '\0');
    std::size_t length = result.size();
    Check(step(context.get(), Bytes(result.data()), &length, Bytes(data.data()), data.size()) == 1, name);
    result.resize(length);
    return result;
}

}  // namespace

RsaKey::RsaKey(EVP_PKEY* key) : key_(key, EVP_PKEY_free) {}

RsaKey RsaKey::Make(int bits) {
    auto* key = EVP_RSA_gen(bits);
    Check(key, "making an RSA key");
    return RsaKey(key);
}

RsaKey RsaKey::FromPublic(std::string_view modulus, std::string_view exponent) {
    const auto n = ToNumber(modulus), e = ToNumber(exponent);
    const OpenSslPtr<OSSL_PARAM_BLD> builder(OSSL_PARAM_BLD_new(), OSSL_PARAM_BLD_free);
    OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_N, n.get());
    OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_E, e.get());
    const OpenSslPtr<OSSL_PARAM> parts(OSSL_PARAM_BLD_to_param(builder.get()), OSSL_PARAM_free);
    const OpenSslPtr<EVP_PKEY_CTX> context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr),
                                           EVP_PKEY_CTX_free);
    EVP_PKEY* key = nullptr;
    Check(EVP_PKEY_fromdata_init(context.get()) == 1 &&
              EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_PUBLIC_KEY, parts.get()) == 1,
          "reading an RSA key");
    return RsaKey(key);
}

std::string RsaKey::Modulus() const { return Part(key_.get(), OSSL_PKEY_PARAM_RSA_N); }
std::string RsaKey::Exponent() const { return Part(key_.get(), OSSL_PKEY_PARAM_RSA_E); }

std::string RsaKey::Encrypt(std::string_view data) const {
    return Run(key_.get(), EVP_PKEY_encrypt_init, EVP_PKEY_encrypt, data, "RSA encryption");
}
std::string RsaKey::Decrypt(std::string_view data) const {
    return Run(key_.get(), EVP_PKEY_decrypt_init, EVP_PKEY_decrypt, data, "RSA decryption");
}
