// Actions of state machines for the main story: its map, its episodes, and the rewards for reading them.
#include "engine/machine.h"
#include "engine/text.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"
#include "game/data/player/item_data.h"
#include "game/resources/loading/resource_manager.h"
#include "game/screens/story/main_story_map.h"
#include "game/screens/story/story_select_manager.h"
#include "game/story/script/script_manager.h"
#include "game/ui/core_logic.h"
#include "game/ui/lists/fsm_views.h"

namespace Live {
static void OnMap(auto work) {
  if (const Ref<StorySelectManager> manager = StorySelectManager::Instance()) work(*manager);
}
static const MasterMainStory* RowOf(int mainStoryId) {
  const auto* const row = MasterDataDatabase::FetchOne<&MasterMainStory::MainStoryId>(mainStoryId);
  return Assert(row, "not found Data!! mainstoryId : {0}", mainStoryId) ? row : nullptr;
}
static ScriptParam& LastStory() { return ScriptManager::Instance()->ScriptParam; }

// ---- the chapter

ACTION(LIVE_StorySelectManagerGetChapter, int& chapter) {
  OnMap([&](const StorySelectManager& map) { chapter = map.CurrentChapterNum; });
}
ACTION(LIVE_StorySelectManagerSetChapter, int chapter) {
  OnMap([&](StorySelectManager& map) { map.SetChapter(chapter); });
}
// Draws the chapter's map, and tells the machines of the screen.
ACTION(CreateLayoutAction, OwnerObject obj, int chapterId, int selectedMainStoryId,
       const std::optional<std::string>& ChangeChapterEventName) {
  const auto map = obj.Get<MainStoryButtonGenerator>();
  const Ref<StorySelectManager> manager = StorySelectManager::Instance();
  manager->SetChapter(chapterId, selectedMainStoryId);
  map->StartTask([=]() -> Task {
    co_await map->CreateMainStoryLayout(chapterId);
    map->Select(manager->CurrentEpisodeId);
  });
  map->StartTask(VX::CoreLogic::BroadcastEventFinishWait(
      Id(ChangeChapterEventName.value_or("LIVE/StorySelect/ChangeChapter")), "Finish OnActiveEnd"));
}
ACTION(GetBgIdAction, int& bgId) {
  OnMap([&](const StorySelectManager& map) { bgId = map.CurrentBackgroundNum(); });
}
ACTION(GetChapterDataCountAction, int& chapterDataCount) {
  chapterDataCount = int(StorySelectManager::ChapterNums().size());
}
ACTION(GetChapterFirstMainStoryIdAction, int chapterId, int& firstMainStoryId) {
  if (const auto* const first = MasterDataDatabase::FetchOne<&MasterMainStory::ChapterNum>(chapterId))
    firstMainStoryId = first->MainStoryId;
}
// Counts the cells of a carousel: each takes the number of the one before and gives its own.
ACTION(SetChapterCellDataAction, int& chapterId, int selectedChapterId, bool& isSelect) {
  isSelect = selectedChapterId == ++chapterId;
}
ACTION(LIVE_StorySelectManagerGetUnlockLength, int& unlockLength) {
  OnMap([&](const StorySelectManager& map) { unlockLength = map.GetUnlockLength(); });
}
ACTION(LIVE_StorySelectManagerGetUnlockRate, float& unlockRate) {
  OnMap([&](const StorySelectManager& map) { unlockRate = map.GetUnlockRate(); });
}

// ---- the screen

// The pictures of all chapters and episodes.
STAYING_ACTION(LoadAssetAction) {
  using ImageUtility::ImageType;
  std::vector<std::string> keys;
  const auto add = [&](ImageType type, const ImageUtility::Keys& ids) {
    keys.push_back(ImageUtility::GetLoadAssetInfo(type, ids).assetKey);
  };
  for (const int chapter : StorySelectManager::ChapterNums()) add(ImageType::ms_cp, {chapter});
  for (const MasterMainStory& story : MasterDataDatabase::FetchAll<MasterMainStory>()) {
    add(ImageType::ms_st, {story.MainStoryId});
    add(ImageType::Background, {story.BgId});
  }
  OnMap([&](const StorySelectManager& map) { add(ImageType::sd_l, {map.CurrentFavoriteCharacter, 0}); });
  const auto resources = VX::VX_ResourceManager::Instance();
  std::erase_if(keys, [&](const std::string& key) { return !resources->ExistAssetOnServer(key); });
  resources->Downloads(std::move(keys), this, {.finished = [this](const auto&) { Finish(); }});
}
// Where the map opens: at the episode that was read last, or else at the next one to read.
ACTION(GetNewMainStoryIdAction, int& chapterId, int& mainStoryId) {
  const int focus = StorySelectManager::FocusMainStoryId();
  const MasterMainStory* const row = RowOf(focus ? focus : StorySelectManager::NextMainStoryId());
  if (!row) return;
  chapterId = row->ChapterNum;
  mainStoryId = row->MainStoryId;
}
ACTION(InitMainStoryAction) { StorySelectManager::SetFocusMainStoryId(0); }
ACTION(IsInitMainStoryAction, bool& isInit) {
  OnMap([&](const StorySelectManager& map) { isInit = map.IsInit; });
}
ACTION(GetFavoriteCharacterAction, int& characterId) {
  OnMap([&](const StorySelectManager& map) { characterId = map.CurrentFavoriteCharacter; });
}
ACTION(LIVE_StorySelectManagerGetCharacter, Ref<GameObject>& gameObject) {
  OnMap([&](const StorySelectManager& map) { gameObject = map.Character; });
}
ACTION(LIVE_StorySelectManagerGetPlotPopup, Ref<GameObject>& gameObject) {
  OnMap([&](const StorySelectManager& map) { gameObject = map.StoryPlotPopup; });
}
ACTION(VoiceButtonAction, bool& isVoiceFlag) {
  isVoiceFlag = !isVoiceFlag;
  Choose<WithoutVoices>(!isVoiceFlag);
}

// ---- its episodes. An action that does not find its own leaves the variables as they are

// `obj` is a stop of the map. The idol walks there.
ACTION(LIVE_StorySelectManagerSetEpisode, Ref<GameObject> obj, Ref<GameObject>& SDCharacter, bool& isLock) {
  const int id = obj->Get<MainStoryStop>()->storyId;
  OnMap([&](StorySelectManager& map) {
    map.CurrentEpisodeId = id;
    SDCharacter = map.Character;
  });
  obj->GetAbove<MainStoryButtonGenerator>()->Select(id);
  isLock = StorySelectManager::GetState(id) == StoryUtility::Locked;
}
ACTION(LIVE_StorySelectManagerGetEpisode, int& episode) {
  OnMap([&](const StorySelectManager& map) { episode = map.CurrentEpisodeId; });
}
// `episodeNum` counts the chapter's episodes from 0 on.
ACTION(LIVE_StorySelectManagerGetLocked, int episodeNum, bool& isLock) {
  OnMap([&](const StorySelectManager& map) { isLock = map.IsLock(episodeNum); });
}
// True as soon as it may be read.
ACTION(LIVE_StorySelectManagerGetReaded, int episodeNum, bool& isRead) {
  OnMap([&](const StorySelectManager& map) { isRead = !map.IsLock(episodeNum); });
}
// The chosen episode is the one that AdventureScene opens next.
ACTION(LIVE_StorySelectManagerReadStory) {
  OnMap([](const StorySelectManager& map) {
    const CommonStoryData* const episode = map.CurrentEpisode();
    if (Assert(episode, "not found mainstory!!  : {0}", map.CurrentEpisodeId)) PrepareStory(*episode);
  });
}
// A row for each open episode of the chapter, with its id as "episodeNum".
ACTION(LIVE_StoryPlotPopupSlideViewCreateDataList, std::vector<VX::CommonRow>& dataList,
       std::optional<int> currentEpisode, int& currentIndex) {
  dataList.clear();
  OnMap([&](const StorySelectManager& map) {
    for (const CommonStoryData& episode : map.CurrentEpisodeList) {
      if (episode.state == StoryUtility::Locked) continue;
      const int index = int(dataList.size());
      dataList.push_back(std::make_shared<VX::CommonData>(index));
      dataList.back()->dic.Add("episodeNum", episode.storyId);
      if (episode.storyId == currentEpisode) currentIndex = index;
    }
  });
}
ACTION(SetIconImageParamAction, int mainStoryId, int& Key1, int& Key2) {
  const MasterMainStory* const row = RowOf(mainStoryId);
  if (!row) return;
  Key1 = row->ChapterNum;
  Key2 = row->EpisodeNum;
}
// What opens the chosen episode.
ACTION(SetupHintAction, std::string& hint) {
  OnMap([&](const StorySelectManager& map) {
    if (const MasterMainStory* const row = RowOf(map.CurrentEpisodeId)) hint = row->UnlockText();
  });
}
ACTION(SetupSlideViewCellAction, int mainStoryId, std::string& header, std::string& title, std::string& summary,
       bool& isVoice, std::string& voiceFileSize) {
  const MasterMainStory* const row = RowOf(mainStoryId);
  if (!row) return;
  const CommonStoryData story = CommonStoryData::Of(*row);
  header = story.number;
  title = story.title;
  summary = story.summary;
  isVoice = story.isPlayableVoice;
  const std::string size = StoryUtility::GetVoiceFileSize(story.storyCategory, mainStoryId);
  if (!size.empty()) voiceFileSize = size;
}
// Shows the marks of an episode's button: new, read, locked or still to come.
ACTION(SetUpScreenIconAction, int master_mainStoryId, Ref<GameObject> obj_frame, Ref<GameObject> obj_icon_image,
       Ref<GameObject> obj_icon_lock, Ref<GameObject> obj_icon_new, Ref<GameObject> obj_icon_storyNum,
       Ref<GameObject> obj_point_gray, Ref<GameObject> obj_point_yellow, Ref<GameObject> obj_Coming_soon) {
  const MasterMainStory* const row = RowOf(master_mainStoryId);
  if (!row) return;
  const CommonStoryData story = CommonStoryData::Of(*row);
  const auto hide = [](std::initializer_list<Ref<GameObject>> marks) {
    for (const Ref<GameObject>& mark : marks)
      if (mark) mark->SetActive(false);
  };
  const auto darken = [](std::initializer_list<Ref<GameObject>> parts) {
    for (const Ref<GameObject>& part : parts)
      if (part) part->Get<Widget>()->color = {0.4f, 0.4f, 0.4f, 1};
  };
  if (obj_icon_storyNum) obj_icon_storyNum->Get<Text>()->text = story.number;
  if (story.isSoon) {
    darken({obj_frame, obj_icon_storyNum});
    hide({obj_icon_image, obj_icon_new, obj_point_yellow, obj_icon_lock});
    if (obj_Coming_soon) obj_Coming_soon->SetActive(true);
  } else if (story.IsOpen()) {
    hide({obj_icon_lock, obj_point_gray});
    if (!story.IsNew()) hide({obj_icon_new});
  } else {
    darken({obj_icon_image, obj_icon_storyNum});
    hide({obj_icon_new, obj_point_yellow});
  }
}

// ---- the rewards for the last one

ACTION(OpenRewardPopupAction, bool& isOpenFirstReadRewardPopup, bool& isOpenChapterReadRewardNoPopup,
       bool& isOpenUnlockMusicIdListPopup) {
  const ScriptParam& last = LastStory();
  const bool isMain = last.ScriptType == ScriptType::MainStory || last.ScriptType == ScriptType::SubStory;
  isOpenFirstReadRewardPopup = isMain && last.FirstReadRewardFlag == 1;
  isOpenChapterReadRewardNoPopup = isMain && last.ChapterReadRewardNo;
  isOpenUnlockMusicIdListPopup = isMain && !last.UnlockMusicIdList.empty();
}
// Fills the dialog about the episode's reward, which is not due again then.
ACTION(GetRewardAction, int& rewardId, int& rewardType, std::string& title) {
  LastStory().FirstReadRewardFlag = 0;
  const MasterMainStory* const row = RowOf(LastStory().StoryId);
  if (!row) return;
  rewardId = row->RewardId;
  rewardType = row->RewardType;
  title = ItemUtility::ToMatchedItemText({ItemType(row->RewardType), row->RewardId, row->RewardCount});
}
ACTION(SetupChapterReadRewardPopupAction, bool& isOpenUnlockMusicPopup, bool& isOpenFirstRewardPopup) {
  LastStory().ChapterReadRewardNo = 0;
  isOpenUnlockMusicPopup = !LastStory().UnlockMusicIdList.empty();
  isOpenFirstRewardPopup = LastStory().FirstReadRewardFlag == 1;
}
ACTION(SetupUnlockMusicPopupAction, int& musicId, std::string& musicName, int& musicAttribute, Ref<GameObject> pretty,
       Ref<GameObject> cool, Ref<GameObject> active, Ref<GameObject> all) {
  const std::vector<int>& songs = LastStory().UnlockMusicIdList;
  const auto* const song = songs.empty() ? nullptr : MasterDataDatabase::FetchOne<&MasterMusic::MusicId>(songs.front());
  if (!Assert(song, "not found Data!! a song that a story has opened")) return;
  musicId = song->MusicId;
  musicName = song->Name();
  musicAttribute = song->Attribute;
  const Ref<GameObject> marks[] = {active, cool, pretty, all};
  const size_t mark = size_t(song->Attribute) - 1;
  if (mark < std::size(marks) && marks[mark]) marks[mark]->SetActive(true);
  LastStory().UnlockMusicIdList.clear();
  LastStory().FirstReadRewardFlag = 0;
}
}  // namespace Live
