#include "engine/message_pack.h"

#include <gtest/gtest.h>

using namespace engine;
using std::string_literals::operator""s;

TEST(MessagePack, PacksWhatJsonHas) {
  for (const std::string& json :
       {R"({})"s, R"({"Result":0,"Name":"星の歌","Ids":[1,-5,300,-70000,5000000000],"Rate":0.5,"Is":true,"No":null})"s,
        "{\"Text\":\"" + std::string(40, 'a') + std::string(70000, 'b') + "\"}",
        R"([{"a":"\"\\"},[],18446744073709551615])"s})
    EXPECT_EQ(FromMessagePack(ToMessagePack(json)), json);
  EXPECT_EQ(ToMessagePack(R"({"a":[1,-1,"x"]})"),
            "\x81\xa1"
            "a\x93\x01\xff\xa1x");
}

TEST(MessagePack, ReadsTheFormsOfOtherWriters) {
  const std::pair<std::string, const char*> cases[] = {{"\x81\xc4\x01"
                                                        "a\xcd\x01\x00"s,
                                                        R"({"a":256})"},  // the name as bytes, a number without a sign
                                                       {"\xdc\x00\x02\xd0\x80\xca\x3f\x00\x00\x00"s, R"([-128,0.5])"},
                                                       {R"({"a": 1})", R"({"a": 1})"}};  // no MessagePack at all
  for (const auto& [bytes, json] : cases) EXPECT_EQ(FromMessagePack(bytes), json);
}

TEST(MessagePack, RefusesDamage) {
  for (const std::string& bytes : {"\x81"s, "\x81\x01\x01"s, "\x91\xdb\xff\xff\xff\xff"s, "\xdd\xff\xff\xff\xff"s,
                                   "\x90\x90"s, "\x91\xc1"s, std::string(1000, '\x91')})
    EXPECT_ANY_THROW(FromMessagePack(bytes));
}
