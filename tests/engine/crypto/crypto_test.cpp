/*
 * Checks MD5, Base64 and TripleDES against fixed results, then checks that input which cannot be
 * decoded ends in an exception instead of a wrong answer. Both directions are tested, and the
 * encoded form is compared as well, so a mistake that cancels itself out on the way back is still
 * caught.
 */
#include "engine/crypto/crypto.h"

#include <gtest/gtest.h>

// Published test vectors: RFC 1321, RFC 4648 and NIST SP 800-20, whose DES keys count as TripleDES keys with
// equal halves.
TEST(CryptoTest, AgreesWithPublishedVectors) {
    EXPECT_EQ(ToHex(Md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(ToHex(Md5("message digest")), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(ToHex(Md5("abcdefghijklmnopqrstuvwxyz")), "c3fcd3d76192e4007dfb496cca67e13b");

    struct Base64Case {
        const char *plain, *encoded;
    };
    for (const auto& [plain, encoded] :
         {Base64Case{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}}) {
        EXPECT_EQ(ToBase64(plain), encoded);
        EXPECT_EQ(FromBase64(encoded), plain);
    }

    struct DesCase {
        std::string key, plain, cipher;
    };
    const std::string zeros(8, '\0');
    for (const auto& [key, plain, cipher] : {
             DesCase{"\x01\x01\x01\x01\x01\x01\x01\x01", "\x80" + zeros.substr(1), "95f8a5e5dd31d900"},
             DesCase{"\x80\x01\x01\x01\x01\x01\x01\x01", zeros, "95a8d72813daa94d"},
             DesCase{"\x10\x46\x91\x34\x89\x98\x01\x31", zeros, "88d55e54f54c97b4"},
         }) {
        // The key repeated gives 16 bytes. Eight bytes of text become 16 of cipher because padding
        // follows, so the comparison stops after the first block, which is 16 hex digits.
        EXPECT_EQ(ToHex(EncryptTripleDes(plain, key + key)).substr(0, 16), cipher);
        EXPECT_EQ(DecryptTripleDes(EncryptTripleDes(plain, key + key), key + key), plain);
    }
}

TEST(CryptoTest, RefusesWhatCannotBeRight) {
    for (const auto* text : {"Zg=", "Zg", "Z===", "Zg==Zg==", "Zg=g", "Zm9v\n", " Zm9v   ", "Zm9*", "===="}) {
        EXPECT_THROW(FromBase64(text), std::exception) << text;
    }
    const std::string key = "0123456789abcdef";
    const auto cipher = EncryptTripleDes("12345678", key);
    EXPECT_EQ(cipher.size(), 16u);
    // Fifteen bytes are no whole number of blocks, eight have lost the block with the padding, and
    // an empty text never had one.
    for (const auto& data : {cipher.substr(0, 15), cipher.substr(0, 8), std::string()}) {
        EXPECT_THROW(DecryptTripleDes(data, key), std::exception) << data.size();
    }
    EXPECT_THROW(EncryptTripleDes("data", "short"), std::exception);
}
