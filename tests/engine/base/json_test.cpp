/*
 * Checks that a saved document can be read even when parts are missing, of the wrong type or
 * damaged. parse_json fills the document or refuses the text, the typed getters take a key and a
 * fallback, and json_to_text writes the whole back.
 */
#include "engine/base/json.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using namespace kt;

TEST(SavedDocument, GivesTheFallbackForWhatIsMissingOrWrong) {
    Json saved;
    ASSERT_TRUE(parse_json(R"({"real": 2.9, "big": 1e300, "huge": 18446744073709551615, "text": "x", "flag": true,
                               "list": [1, 2], "none": null, "minus": -7.9})",
                           saved));
    // Fractions are cut towards zero, so 2.9 gives 2 and -7.9 gives -7, and numbers too large stop
    // at the limit of the type.
    EXPECT_EQ(json_int(saved, "real"), 2);
    EXPECT_EQ(json_int(saved, "minus"), -7);
    EXPECT_EQ(json_int(saved, "big"), std::numeric_limits<int>::max());
    EXPECT_EQ(json_int64(saved, "big"), std::numeric_limits<long long>::max());
    // Fits only an unsigned number of 64 bits, so a plain cast would make it -1.
    EXPECT_EQ(json_int64(saved, "huge"), std::numeric_limits<long long>::max());
    EXPECT_EQ(json_real(saved, "real"), 2.9);
    EXPECT_EQ(json_text(saved, "text"), "x");
    EXPECT_TRUE(json_flag(saved, "flag"));
    // A number other than zero counts as true, but a flag does not count as a number below.
    EXPECT_TRUE(json_flag(saved, "real"));
    EXPECT_EQ(json_list(saved, "list").size(), 2u);

    for (const char* key : {"text", "flag", "list", "none", "missing"}) {
        EXPECT_EQ(json_int(saved, key, 5), 5) << key;
        EXPECT_EQ(json_real(saved, key, 0.5), 0.5) << key;
    }
    EXPECT_EQ(json_text(saved, "real", "?"), "?");
    EXPECT_TRUE(json_flag(saved, "text", true));
    EXPECT_TRUE(json_list(saved, "text").empty());
    EXPECT_TRUE(json_object(saved, "list").empty());
    // Looking inside a text finds nothing and ends in the fallback, so lookups can be chained
    // without checks.
    EXPECT_EQ(json_int(json_at(saved, "text"), "deeper", 3), 3);
}

TEST(SavedDocument, KeepsTheOrderOfItsKeys) {
    Json saved;
    ASSERT_TRUE(parse_json(R"({"z":1,"a":0.1,"m":[]})", saved));
    EXPECT_EQ(json_to_text(saved), R"({"z":1,"a":0.1,"m":[]})");
}

TEST(SavedDocument, IsRefusedWhenItIsNone) {
    // Starts with a value to show that a refused text also clears what was there. The 200000 open
    // brackets must not exhaust the stack, and 1e999 is too large for a double.
    Json saved = 1;
    for (const std::string& text : {std::string(), std::string("{\"a\":"), std::string("no"), std::string("1e999"),
                                    std::string(200000, '['), std::string(5, '\0')}) {
        EXPECT_FALSE(parse_json(text, saved));
        EXPECT_TRUE(saved.is_null());
    }
}

TEST(SavedDocument, SurvivesBrokenText) {
    const Json written{{"name", "a\xFFz"}};
    // The lone byte is no valid UTF-8 and becomes the replacement character, in writing as well as
    // in reading.
    EXPECT_EQ(json_to_text(written), "{\"name\":\"a\uFFFDz\"}");
    Json read;
    EXPECT_TRUE(parse_json("{\"name\":\"a\xFFz\"}", read));
    EXPECT_EQ(json_text(read, "name"), "a\uFFFDz");
}
