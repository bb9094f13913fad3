// The error numbers that the game knows. The first digit tells the game what to do: with 1 it returns to the title,
// with 3 it shows the message with this number. content/builtin/message/*/network_message.json tells the player the
// reason for each of the latter; refusals.sh is the test of that.
#pragma once

#include <string>

namespace server {
enum class Error {
  LiveNotOpen = 3110002,
  StaminaShort = 3110003,
  LiveNotStarted = 3110009,
  CannotContinue = 3110010,
  NoRehearsalTicket = 3110011,
  UnitIncomplete = 3110012,
  EventOver = 3110016,
  EventItemsShort = 3110018,
  ContinueCountWrong = 3110019,
  CardsWrong = 3110020,
  NotesWrong = 3110027,
  ScoreImpossible = 3110028,

  CardNotOwned = 3113002,
  CardTwiceInUnit = 3113005,
  StrengthenWrong = 3113007,
  CardInUnit = 3113008,
  CardProtected = 3113009,
  CardAtItsBest = 3113010,
  CardEvolved = 3113011,
  MaterialShort = 3113012,
  LimitBreakAtItsMost = 3113014,

  StoryUnknown = 3114001,
  StoryLocked = 3114004,
  StoryKeyShort = 3114005,
  StoryOpen = 3114006,

  GachaUnknown = 3115001,
  GachaOver = 3115003,
  NoRoomForCards = 3115004,
  FriendPointsShort = 3115007,
  StonesShort = 3115009,
  DiscountUsed = 3115010,
  TicketShort = 3115012,

  StaminaFull = 3116001,
  ItemShort = 3116007,
  NoRoomForItem = 3116008,
  CostWrong = 3116009,
  CardBoxAtItsMost = 3116013,

  PresentUnknown = 3121001,
  NoRoom = 3121004,
  CharacterUnknown = 3123001,
  CostumeUnknown = 3124001,
  CostumeNotOwned = 3124003,
  CostumeKnown = 3124005,

  NotFriend = 3125002,
  NotRequested = 3125003,
  AlreadyRequested = 3125004,
  FavoritesFull = 3125005,

  TitleNotOwned = 3126002,
  NameTooLong = 3127001,
  IntroductionTooLong = 3127002,
  OfferUnknown = 3129001,
  OfferOver = 3129002,
  OfferUsedUp = 3129008,
  PaymentShort = 3129012,
  NameForbidden = 3150004,
  IntroductionForbidden = 3150010,

  RequestInvalid = 3180002,
  RequestUnreadable = 1180007,
  AccountsClosed = 1181001,  // the game tells the player the reason for these two as well
  AlreadyDone = 1181002,     // the call was repeated so late that its answer is gone
  AccountUnknown = 1170004,  // after these two the game asks for the player of this device
  TokenWrong = 1190106,
  TokenExpired = 1190108,  // the game requests a new token and repeats the call
  SessionUnknown = 1190116,

  Failed = 2999999,  // the disk is full, for example: the game asks the player whether to try again
  Maintenance = 7700000,
};

// Thrown by an endpoint. All changes of the request are undone.
struct Refusal {
  Error error;
  std::string why = {};  // for the log
};
inline void Check(bool holds, Error error = Error::RequestInvalid) {
  if (!holds) throw Refusal{error};
}
}  // namespace server
