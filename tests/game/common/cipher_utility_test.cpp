/*
 * Compares the game's encryption with the openssl command, which has to be installed where the
 * tests run. Files in a temporary folder carry data, keys and results between the two. The
 * symmetric cipher must give the same bytes as the command. RSA texts differ each time, so there
 * the command decrypts what the game encrypted. The remaining tests cover the session key, which
 * is shared by the whole class, and random strings.
 */
#include "game/common/cipher_utility.h"

#include <gtest/gtest.h>

#include "engine/crypto/crypto.h"
#include "engine/crypto/rsa_key.h"
#include "engine/storage/file.h"
#include "tests/temporary_folder.h"

namespace {

// The OpenSSL command as an independent peer. What stands for {} is the test's folder.
std::string OpenSsl(const TemporaryFolder& folder, std::string arguments) {
    // Each round searches from the beginning, so the path itself must not contain {}. It also goes
    // to the shell unquoted and must be free of spaces.
    for (std::size_t at; (at = arguments.find("{}")) != arguments.npos;)
        arguments.replace(at, 2, folder.path);
    const auto out = folder.path + "/out";
    EXPECT_EQ(std::system(("openssl " + arguments + " >" + out + " 2>/dev/null").c_str()), 0) << arguments;
    return ReadFile(out);
}

}  // namespace

TEST(CipherUtilityTest, AgreesWithTheOpenSslCommand) {
    const TemporaryFolder folder;
    for (const std::string key : {"key", "khóa bí mật"}) {
        // Nothing, exactly one block of eight bytes and a broken second block: the three ways in
        // which padding can come out. A full block gets a whole block of padding, so 8 bytes
        // become 16.
        for (const std::string data : {"", "8 bytes.", "thirteen byte"}) {
            ReplaceFile(folder.path + "/data", data);
            EXPECT_EQ(CipherUtility::Encrypt(data, key),
                      OpenSsl(folder, "enc -des-ede -K " + ToHex(Md5(key)) + " -in {}/data"));
            EXPECT_EQ(CipherUtility::Decrypt(CipherUtility::Encrypt(data, key), key), data);
        }
    }
}

TEST(CipherUtilityTest, OnlyThePrivateKeyReadsAnRsaText) {
    const TemporaryFolder folder;
    OpenSsl(folder, "genrsa -out {}/key 1024");
    const auto line = OpenSsl(folder, "rsa -in {}/key -noout -modulus");  // "Modulus=C0FFEE..."
    std::string modulus;
    // Two hex digits make a byte, C0 becoming 0xC0. The bound leaves out the line break at the
    // end.
    for (std::size_t i = line.find('=') + 1; i + 1 < line.size(); i += 2)
        modulus += static_cast<char>(std::stoi(line.substr(i, 2), nullptr, 16));
    // AQAB is 65537 in Base64, the exponent openssl uses by default. The header names utf-16
    // although the string holds single bytes, and the key must be read nevertheless.
    const auto publicKey =
        "<?xml version=\"1.0\" encoding=\"utf-16\"?>\n"
        "<RSAParameters xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\">\n"
        "  <Exponent>AQAB</Exponent>\n  <Modulus>" +
        ToBase64(modulus) + "</Modulus>\n</RSAParameters>";

    const auto cipher = CipherUtility::RsaEncrypt(publicKey, "Ab9é");
    // The padding is random, so equal texts give different ciphers.
    EXPECT_NE(cipher, CipherUtility::RsaEncrypt(publicKey, "Ab9é"));
    ReplaceFile(folder.path + "/cipher", FromBase64(cipher));
    // The text is encrypted as UTF-16 with the low byte first, two bytes for each of the four
    // letters. The length is given because the zeros would end the string early.
    EXPECT_EQ(OpenSsl(folder, "pkeyutl -decrypt -inkey {}/key -in {}/cipher"), std::string("A\0b\0"
                                                                                           "9\0\xe9\0",
                                                                                           8));

    // A 1024-bit key holds 128 bytes, of which the padding takes at least 11. The 59 letters need
    // 118 bytes and only 117 are left.
    EXPECT_THROW(CipherUtility::RsaEncrypt(publicKey, std::string(59, 'x')), std::exception);
    for (const auto* key :
         {"", "<RSAParameters>", "<RSAParameters/>", "<Other><Modulus>AQAB</Modulus></Other>"})
        EXPECT_THROW(CipherUtility::RsaEncrypt(key, "text"), std::exception) << key;
}

TEST(CipherUtilityTest, AnEmptyKeyStandsForTheSessionKey) {
    // The session key outlasts a test, so it is emptied first. With all three parts empty there is
    // no key to fall back on, and encrypting throws.
    CipherUtility::SetSessionKey("", "", "");
    EXPECT_THROW(CipherUtility::Encrypt("data"), std::exception);
    CipherUtility::SetSessionKey("first", "Value", "2nd");
    EXPECT_EQ(CipherUtility::Encrypt("data"), CipherUtility::Encrypt("data", "firstValue2nd"));
    CipherUtility::SetSessionKey("other", "Value", "2nd");
    // The new session key has to take effect at once, without a trace of the former one.
    EXPECT_NE(CipherUtility::Encrypt("data"), CipherUtility::Encrypt("data", "firstValue2nd"));
}

TEST(CipherUtilityTest, RandomStringsAreLettersAndDigits) {
    EXPECT_EQ(CipherUtility::RandomString(0), "");
    const auto text = CipherUtility::RandomString(5000);
    EXPECT_EQ(text.size(), 5000u);
    EXPECT_TRUE(std::ranges::all_of(text, [](unsigned char letter) { return std::isalnum(letter); }));
    // 26 small letters, 26 capitals and ten digits. Among 5000 characters the chance that one is
    // absent is negligible.
    EXPECT_EQ(std::set(text.begin(), text.end()).size(), 62u);
}
