/*
 * Sends documents and hand-written bytes through the JSON, AMF3, compression and MD5 code. One
 * awkward document must come back unchanged from every format, and literal byte strings pin down
 * the parts of AMF3 that a round trip cannot show. Damaged, endless or oversized input has to end
 * in a LoadError, often with a message that names the place.
 */
#include "data/Errors.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "data/formats/StoredBytes.h"

#include <gmock/gmock.h>

using namespace rt;
using namespace std::literals;
using testing::HasSubstr, testing::ThrowsMessage;

namespace {

// The integers sit at the edges where AMF3 needs another byte, such as 127 and 128, and just
// inside and outside its 29-bit signed range, beyond which a number has to travel as a double. The
// empty key is awkward as well, because an empty name normally ends the members of an AMF3 object.
const char* const AWKWARD =
    R"({"z":null,"":[true,false,{}],"ints":[0,127,128,16384,2097151,2097152,268435455,268435456,-1,-268435457,)"
    R"(1800000000000],"real":0.1,"text":"line\n\"Łódź\"\u0001\\","a text longer than fourteen":[]})";

}  // namespace

TEST(Json, a_document_survives_every_format) {
    const Value document = parseJson(AWKWARD);
    // Compact output must match the text byte for byte, so member order and the choice of escapes
    // are tested too.
    EXPECT_EQ(toJson(document), AWKWARD);
    EXPECT_EQ(toJson(parseJson(toJson(document, JsonLayout::Pretty))), AWKWARD);
    EXPECT_EQ(toJson(readAmf3(uncompress(compress(writeAmf3(document))))), AWKWARD);
}

// Capitals sort before small letters, so "C" precedes "b". List entries keep their order.
TEST(Json, sorts_keys_at_every_depth_when_asked) {
    EXPECT_EQ(
        toJson(parseJson(R"({"b": [{"y": 1, "x": 2}], "C": 0})"), JsonLayout::Compact, KeyOrder::Sorted),
        R"({"C":0,"b":[{"x":2,"y":1}]})");
}

TEST(Json, a_mistake_is_named_with_its_line_and_column) {
    const std::pair<std::string, const char*> cases[] = {
        {"{\n  \"a\": 1\n  \"b\": 2}", "x.json:3:3: Missing a comma"},
        {"", "x.json:1:1:"},
        {"[1] 2", "x.json:1:5:"},
        {"[1]\0 2"s, "x.json:1:4:"},
        {"[1e999]", "x.json:1:2:"},
        {std::string(100'000, '['), "Nested too deeply"}};
    for (const auto& [text, message] : cases)
        EXPECT_THAT([&] { parseJson(text, "x.json"); }, ThrowsMessage<LoadError>(HasSubstr(message)));
}

// A length or count is doubled and 1 is added, so the four entries appear as 9. The integer 300 is
// 2 * 128 + 44, written as 82 2c. The literal is split before "a" and "b" because both would
// otherwise be read as further hex digits.
TEST(Amf3, writes_the_bytes_that_others_expect) {
    EXPECT_EQ(writeAmf3(parseJson(R"({"a": [300, -1, "b", 0.5]})")),
              "\x0a\x0b\x01\x03"
              "a\x09\x09\x01\x04\x82\x2c\x04\xff\xff\xff\xff\x06\x03"
              "b\x05\x3f\xe0\0\0\0\0\0\0\x01"s);
}

TEST(Amf3, resolves_references_to_texts_classes_and_objects) {
    const auto point = "\x0a\x13\x03P\x03x\x04\x01"s;  // a class P with the sealed member x
    const auto sameClass = "\x0a\x01\x06\x02"s;        // its x refers to text 1, which is "x"
    // Refers to object 1, the first point, since the surrounding array took number 0 before its
    // entries were read.
    const auto sameObject = "\x0a\x02"s;
    EXPECT_EQ(toJson(readAmf3("\x09\x07\x01" + point + sameClass + sameObject)),
              R"([{"x":1},{"x":"x"},{"x":1}])");
}

// The same four bytes give -2 as a signed entry and 4294967294 as an unsigned one. An array with
// both named and numbered entries becomes an object, with the numbered ones under their index.
TEST(Amf3, reads_the_kinds_that_only_others_write) {
    const auto half = "\x3f\xe0\0\0\0\0\0\0"s;
    const std::pair<std::string, const char*> cases[] = {
        {"\x08\x01" + half, "0.5"},
        {"\x0d\x03\0\xff\xff\xff\xfe"s, "[-2]"},
        {"\x0e\x03\0\xff\xff\xff\xfe"s, "[4294967294]"},
        {"\x0f\x03\0"s + half, "[0.5]"},
        {"\x10\x03\0\x03*\x04\x07"s, "[7]"},
        {"\x09\x03\x03k\x04\x01\x01\x04\x02", R"({"k":1,"0":2})"}};
    for (const auto& [bytes, json] : cases) EXPECT_EQ(toJson(readAmf3(bytes)), json);
}

TEST(Amf3, refuses_hostile_bytes) {
    // Forty arrays, each of which holds the previous one twice.
    std::string deep, doubling = "\x09\x51\x01\x09\x01\x01";
    for (int i = 0; i < 10'000; ++i) deep += "\x09\x03\x01";
    // Reference 2 * i means object i, the array just before this one, as the outer array is object
    // 0 and the empty one object 1. A few hundred bytes would thus unfold into 2^39 copies of the
    // empty array.
    for (char i = 1; i < 40; ++i) doubling += "\x09\x05\x01"s + '\x09' + char(2 * i) + '\x09' + char(2 * i);

    const std::pair<std::string, const char*> cases[] = {{"\x09\xff\xff\xff\xff\x01", "ends too early"},
                                                         {"\x06\x08", "reference to nothing"},
                                                         {"\x09\x03\x01\x09\0"s, "contains itself"},
                                                         {"\x63", "byte 1: unknown kind"},
                                                         {deep, "too deeply"},
                                                         {doubling, "too large"}};
    for (const auto& [bytes, message] : cases)
        EXPECT_THAT([&] { readAmf3(bytes); }, ThrowsMessage<LoadError>(HasSubstr(message)));
}

// A bundle is three values in a row, and the payloads are the entries of the third. Object numbers
// start afresh with each value, so reference 1 is the file: the array around it is 0.
TEST(Amf3, a_bundles_files_stay_where_they_lie_even_when_they_are_repeated) {
    const std::string empty = "\x09\x01\x01", file = "\x0c\x05hi", sameFile = "\x0c\x02", text = "\x06\x05yo";
    const std::string bytes =
        empty + empty + "\x09\x0b\x01" + file + sameFile + text + "\x04\x07" + "\x09\x03\x01" + sameFile;
    const Amf3Bundle bundle = readAmf3Bundle(bytes);
    ASSERT_EQ(bundle.payloads.size(), 5u);
    EXPECT_EQ(bundle.payloads[0].bytes, "hi");
    // The payload points into the input even where the file is a mere reference, so the input has
    // to outlive the bundle.
    EXPECT_EQ(bundle.payloads[1].bytes->data(), bytes.data() + bytes.find("hi"));
    EXPECT_EQ(bundle.payloads[2].bytes, "yo");
    EXPECT_EQ(bundle.payloads[3].value, 7);
    EXPECT_EQ(toJson(bundle.payloads[4].value), R"(["hi"])");
    EXPECT_THROW(readAmf3Bundle(empty + empty), LoadError);
    EXPECT_THROW(readAmf3Bundle(bytes.substr(0, bytes.size() - 1)), LoadError);
}

TEST(Compression, damage_and_excess_are_errors) {
    const std::string stream = compress(std::string(100'000, 'x'));
    std::string flipped = stream;
    flipped.back() ^= 1;
    EXPECT_THROW(uncompress(flipped), LoadError);
    EXPECT_THROW(uncompress(stream.substr(0, stream.size() / 2)), LoadError);
    // The limit is inclusive: 100,000 bytes pass a limit of 100,000 but not one of 99,999.
    EXPECT_THROW(uncompress(stream, "x", 99'999), LoadError);
    EXPECT_EQ(uncompress(stream, "x", 100'000).size(), 100'000u);
}

TEST(Compression, stored_bytes_are_read_from_the_blocks_of_their_stream) {
    std::string bytes;
    for (int i = 0; bytes.size() < 200'000; ++i) bytes += std::to_string(i);
    const std::string stream = compress(bytes, Compression::None);
    const StoredBytes part = StoredBytes::inStream(stream).part(1'000, 150'000);
    std::string copy(part.size(), ' ');
    EXPECT_EQ(part.copy(copy.data(), 70'000, 0), 70'000u);
    // Asks for 100,000 bytes where 150,000 - 70,000 = 80,000 are left; the return value tells how
    // many came. At the very end it is 0.
    EXPECT_EQ(part.copy(copy.data() + 70'000, 100'000, 70'000), 80'000u);
    EXPECT_EQ(copy, bytes.substr(1'000, 150'000));
    EXPECT_EQ(part.copy(copy.data(), 1, part.size()), 0u);

    // Only a whole stream stored without compression can be read in place; the others give an
    // empty result instead of an exception.
    EXPECT_FALSE(StoredBytes::inStream(compress(bytes)));
    EXPECT_FALSE(StoredBytes::inStream(stream.substr(0, 100'000)));
    EXPECT_FALSE(StoredBytes::inStream("x"s));
}

// The lengths are 0, 62 and 80 bytes. At 62 the text fits in one 64-byte block but its padding
// does not, and 80 needs a second block for the text itself.
TEST(Md5, gives_the_known_digests) {
    EXPECT_EQ(md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(md5("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"),
              "d174ab98d277d9f5a5611c2c9f419d9f");
    EXPECT_EQ(md5("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");
}
