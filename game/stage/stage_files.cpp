#include "game/stage/stage_files.h"

#include "game/characters/resource_loader.h"
#include "game/data/master/queries/songs.h"

namespace Live {
static constexpr const char* kBuiltIn[] = {"stages/harbour-evening", "stages/harbour-evening"};  // from number 1 on
static bool ComesWithTheProgram(int number) { return number >= 1 && size_t(number) <= std::size(kBuiltIn); }

static std::string NameOf(int number) { return Format("stage{0:000}", number); }
static std::string KeyOf(const std::string& name) { return "resource3d/models/default/stage/" + name; }

int StageFiles::NumberOf(int stageId) {
  const MasterStage* const stage = stageId ? MasterStageUtility::FetchMasterStage(stageId) : nullptr;
  return stage ? stage->Attribute : 0;
}

std::vector<std::string> StageFiles::Keys(int number, int danceId) {
  std::vector<std::string> keys;
  for (const char* clip : {"dance{0:000}", "appeal{0:000}"}) keys.push_back(kCameraFolder + Format(clip, danceId));
  if (number && !ComesWithTheProgram(number))
    for (const std::string& name : {NameOf(number), NameOf(number) + "-moves"}) keys.push_back(KeyOf(name));
  return keys;
}

static StageFiles BuiltInStage(int number) {
  const std::string path = kBuiltIn[number - 1];
  return {number, BuiltIn<GameObject>(path), BuiltIn<GameObject>(path + "-moves"), BuiltIn<TextFile>(path)->text};
}

static Task Fetch(int number, Ref<Component> keeper, std::function<void(StageFiles)> done) {
  ResourceLoader loader;
  const std::string name = NameOf(number), moves = name + "-moves";
  Answer<Ref<GameObject>> model, moving;
  Answer<Ref<TextFile>> marks;
  loader.LoadAssetBundle<GameObject>(keeper, KeyOf(name), name, model);
  loader.LoadAssetBundle<TextFile>(keeper, KeyOf(name), name, marks);
  loader.LoadAssetBundle<GameObject>(keeper, KeyOf(moves), moves, moving);
  StageFiles files{.number = number};
  files.model = co_await model;
  const Ref<TextFile> text = co_await marks;
  files.moves = co_await moving;
  if (text) files.marks = text->text;
  done(files.model && text ? files : BuiltInStage(1));
}

void ReadStageFile(const std::string& path, Ref<Component> keeper, std::function<void()> then) {
  const std::string file = PathOfBuiltIn(path);
  if (!Files::Exists(file)) return then();
  Bundle::Read(file, keeper, [then = std::move(then)](const Ref<Bundle>&) { then(); });
}

void StageFiles::Load(int number, Ref<Component> keeper, std::function<void(StageFiles)> done) {
  if (!ComesWithTheProgram(number)) return void(keeper->StartTask(Fetch(number, keeper, std::move(done))));
  ReadStageFile(kBuiltIn[number - 1], keeper, [=] { done(BuiltInStage(number)); });
}
}  // namespace Live
