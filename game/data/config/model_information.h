// Words in the names of the figures' files, in the order in which they are tried.
#pragma once

namespace Live::ModelInformation {
// The place of a word counts, since the words are tried from first to last: "child" comes first
// and "buxom" last. A new word at the front would be tried before all the others. Each must be
// spelled as in the file names.
inline constexpr const char* BodyType[] = {"child", "slim", "normal", "buxom"};
// These are upper case, unlike the body types, and have to stay so where names of files are
// compared exactly. The elements are pointers, so == between one of them and another const char*
// compares addresses; wrap one side in a std::string_view to compare the text.
inline constexpr const char* SkinColorType[] = {"N", "W", "B", "K"};
// Motions of the home screen: what it is, where, and in which mood.
// clang-format off
inline constexpr const char* HomeMotions[] = {
    "01walk_normal1", "01walk_normal3", "02turn_normal1", "03idle_01front_active1", "03idle_01front_cool1",
    "03idle_01front_normal1", "03idle_01front_normal2", "03idle_01front_pretty1", "03idle_02mirror_active1",
    "03idle_02mirror_cool1", "03idle_02mirror_normal1", "03idle_02mirror_normal2", "03idle_02mirror_pretty1",
    "03idle_03board_active1", "03idle_03board_normal1", "03idle_03board_normal2", "03idle_04chairR_active1",
    "03idle_04chairR_cool1", "03idle_04chairR_normal1", "03idle_04chairR_normal2", "03idle_04chairR_pretty1",
    "03idle_05chairL_active1", "03idle_05chairL_cool1", "03idle_05chairL_normal1", "03idle_05chairL_normal2",
    "03idle_05chairL_pretty1", "04alone_normal1", "04alone_normal2", "04alone_normal3", "05tap_01front_active1",
    "05tap_01front_active2", "05tap_01front_cool1", "05tap_01front_cool2", "05tap_01front_normal1",
    "05tap_01front_normal2", "05tap_01front_normal3", "05tap_01front_normal4", "05tap_01front_pretty1",
    "05tap_01front_pretty2", "05tap_02mirror_normal1", "05tap_02mirror_normal2", "05tap_02mirror_normal3",
    "05tap_03board_normal1", "05tap_03board_normal2", "05tap_03board_normal3", "05tap_04chairR_normal1",
    "05tap_04chairR_normal2", "05tap_04chairR_normal3", "05tap_05chairL_normal1", "05tap_05chairL_normal2",
    "05tap_05chairL_normal3", "05tap_06head_normal1", "05tap_06head_normal2", "05tap_06head_normal3",
    "05tap_06head_normal4", "05tap_06head_normal5", "05tap_06head_normal6", "05tap_07chest_normal1",
    "05tap_07chest_normal2", "05tap_07chest_normal3", "05tap_07chest_normal4", "05tap_07chest_normal5",
    "05tap_07chest_normal6", "05tap_08belly_normal1", "05tap_08belly_normal2", "05tap_08belly_normal3",
    "05tap_08belly_normal4", "05tap_08belly_normal5", "05tap_08belly_normal6", "06greeting_09daytime_active1",
    "06greeting_09daytime_cool1", "06greeting_09daytime_normal1", "06greeting_09daytime_pretty1",
    "06greeting_10night_normal1", "06greeting_10night_normal2", "06greeting_10night_normal3",
    "07action_11glad_active1", "07action_11glad_normal1", "07action_11glad_normal2", "07action_11glad_pretty1",
    "07action_12anger_normal1", "07action_12anger_normal2", "07action_12anger_normal3", "07action_13sad_active1",
    "07action_13sad_cool1", "07action_13sad_normal1", "07action_13sad_normal2", "07action_13sad_pretty1",
    "07action_14fun_active1", "07action_14fun_cool1", "07action_14fun_normal1", "07action_14fun_normal2",
    "07action_14fun_pretty1"};
// clang-format on
}  // namespace Live::ModelInformation
