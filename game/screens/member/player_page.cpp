// The player himself: name and greeting, which he can change here, his record in lives, and his favourite team.
#include <algorithm>

#include "engine/button.h"
#include "engine/stroke.h"
#include "game/api/records/player.h"
#include "game/app/flow/dialog.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/items.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/saved_player.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/account_id.h"
#include "game/screens/cards/card_album.h"
#include "game/screens/friends/friend_data_holder.h"
#include "game/screens/member/player_profile_data_holder.h"
#include "game/screens/photograph.h"
#include "game/ui/digits.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
class PlayerPage : public Component {
  FIELDS_OF(PlayerPage, Component, picture_, level_, ring_, name_, title_, greeting_, editName_, editGreeting_, id_,
            copy_, photo_, tools_, clears_, fullCombos_, albums_, stories_, friends_, team_, cards_)

 public:
  void Awake() override {
    editName_->Clicked.Add(this, [this] {
      Ask("dialogs/player-name", Player().PlayerInfo.Name, false,
          [](const std::string& name) { return ApiCallManager::Instance()->PlayerUpdateName(name, nullptr); });
    });
    editGreeting_->Clicked.Add(this, [this] {
      Ask("dialogs/name", Player().PlayerInfo.Introduction, true,
          [](const std::string& greeting) { return ApiCallManager::Instance()->PlayerUpdateIntro(greeting, nullptr); });
    });
    title_->Clicked.Add(this, [] { GameManager::Instance()->ChangeScene("PlayerTitleScene"); });
    copy_->Clicked.Add(this, AccountId::Copy);
    photo_->Clicked.Add(this, [this] {  // a card that the player can show to others
      StartTask(TakePhotograph(tools_));
    });
  }
  void Start() override {
    ShowPlayer();
    ShowTeam();
    StartTask(ShowRecord());
    FriendDataHolder::Instance()->LoadFriendList(this, [this](ExecResult result) {
      if (result != ExecResult::Success) return;
      using enum FriendStatusType;
      const auto friends = FriendDataHolder::Instance();
      const auto* const level = MasterPlayerLevelUtility::FetchMasterPlayerLevel(Player().PlayerInfo.Level);
      const size_t count = friends->GetFriendList(IsFriend).size() + friends->GetFriendList(IsFavorite).size();
      friends_->text = Format("{0}/{1}", count, level ? level->MaxFriendNum : 0);
    });
  }

 private:
  void ShowPlayer() {
    const Api::PlayerInfo& player = Player().PlayerInfo;
    const auto* const level = MasterPlayerLevelUtility::FetchMasterPlayerLevel(player.Level);
    const bool isHighest = MasterPlayerLevelUtility::IsHighest(player.Level);
    level_->value = player.Level;
    ring_->end = isHighest || !level || level->RequireExp < 1
                     ? 1
                     : Clamp01(float(player.Exp - level->TotalExp) / float(level->RequireExp));
    name_->text = player.Name;
    greeting_->text = player.Introduction;
    id_->text = "ID " + SavedPlayer::ReadableCustomerId();
  }
  void ShowTeam() {
    if (const MasterCard* card = PlayerDataUtility::GetFavoriteUnitMainCardMaster())
      ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::card_g, {card->CardId});
    const int unit = Player().PlayerInfo.FavoriteUnitNo;
    const std::string name = PlayerDataUtility::GetUnitName(unit);
    team_->text = name.empty() ? Format(TextOf("Music.Unit"), unit) : name;
    const std::vector<int> cards = PlayerDataUtility::GetMainCardNo(unit);
    for (size_t i = 0; i < cards_.size(); ++i) {
      const Api::PlayerCard* const own =
          i < cards.size() && cards[i] ? PlayerDataUtility::FindPlayerCard(cards[i]) : nullptr;
      const CardPair card = own ? CardPair(*own) : CardPair();
      cards_[i]->Object()->SetActive(card.masterCard);
      if (card.masterCard) cards_[i]->Show(card);
    }
  }
  Task ShowRecord() {
    const auto holder = PlayerProfileDataHolder::Instance();
    holder->HoldData();
    co_await Until([=] { return !holder || !holder->IsLoading(); });
    if (!holder || !holder->HasPlayData()) co_return;  // the player has left, or waits no longer
    for (size_t i = 0; i < clears_.size(); ++i) {
      const auto difficulty = DifficultyType(i + 1);
      clears_[i]->text = std::to_string(holder->GetPlayerClearMusicCount(difficulty));
      fullCombos_[i]->text = std::to_string(holder->GetPlayerFullComboMusicCount(difficulty));
    }
    albums_->text = Format("{0}/{1}", holder->PlayData().CardCollectionCount,
                           std::ranges::count_if(MasterDataDatabase::FetchAll<MasterCard>(), &MasterCard::AlbumFlag));
    stories_->text = std::to_string(holder->PlayerClearStoryCount());
  }

  // The server tells the player why it refuses a name.
  void Ask(const char* question, const std::string& now, bool canBeEmpty,
           std::function<Task(const std::string&)> change) {
    const Ref<Dialog> dialog = VX::VX_UI_PopupManager::CreateOncePopup<Dialog>(question);
    dialog->Input()->text = now;
    dialog->Answered.Add(this, [=, this](bool isDecided) {
      const std::string text = dialog->Input()->text;
      if (isDecided && text != now && (canBeEmpty || !text.empty())) StartTask(Change(change(text)));
    });
    dialog->Open();
  }
  Task Change(Task call) {
    co_await std::move(call);
    ShowPlayer();
  }

  Ref<VX::VX_ImageCustom> picture_;  // the centre of the favourite team
  Ref<Ui::Digits> level_;
  Ref<Stroke> ring_;
  Ref<Text> name_;
  Ref<Button> title_;
  Ref<Text> greeting_;
  Ref<Button> editName_, editGreeting_;
  Ref<Text> id_;
  Ref<Button> copy_, photo_;
  std::vector<Ref<GameObject>> tools_;          // what a picture of the page does not need
  std::vector<Ref<Text>> clears_, fullCombos_;  // by difficulty
  Ref<Text> albums_, stories_, friends_, team_;
  std::vector<Ref<AlbumCell>> cards_;
};
REGISTER(PlayerPage)
}  // namespace Live
