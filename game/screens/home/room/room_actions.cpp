// Actions of state machines for the home room and its characters.
#include "engine/machine.h"
#include "game/app/flow/game_manager.h"
#include "game/data/session/player_data.h"
#include "game/screens/home/room/home_characters.h"
#include "game/screens/home/room/home_manager.h"
#include "game/ui/popup/popup_manager.h"
#include "game/ui/then.h"

namespace Live {
using Host = Home3DScriptManager;

// ---- the room

STAYING_ACTION(LIVE_HomeActions_SetHome3D, bool isEnable) {
  StartTask(RenderSystem::Instance()->SetActive3D(isEnable, [this] { Finish(); }));
}
ACTION(LIVE_HomeActions_SetActiveHomeManager, bool isEnable) {
  RenderSystem::Instance()->SetActiveHomeManager(isEnable);
}

// ---- its characters

STAYING_ACTION(LoadCharacterModelAction, OwnerObject home3DScriptManager) {
  const Ref<Host> host = home3DScriptManager.Get<Host>();
  host->loading.Stop();  // the player may have turned away and back
  const Ref<CharacterManager> characters = RenderSystem::Instance()->GetCharacterManager();
  characters->Object()->SetActive(true);
  if (host->isLoaded) return Finish();  // they have only been hidden
  // On the way to the title the characters end before the room.
  host->loading = characters->StartTask(
      Then(HomeCharacters::Load(host, HomeCharacters::Choose()), While(this, [this] { Finish(); })));
}
ACTION(AddComponentHomeCharacterAction, OwnerObject obj) { obj.Get<Host>()->AddComponentHomeCharacterAction(); }
ACTION(InitCharacterMotionAction, OwnerObject home3DScriptManager) {
  home3DScriptManager.Get<Host>()->InitCharacterMotion();
}
ACTION(StartLoginScriptAction, OwnerObject obj) { obj.Get<Host>()->SetLoginScript(); }
// Lets those who come begin to act. The main one greets the player after the login, and tells news later; she waits
// until he sees her.
STAYING_ACTION(GreetPlayer, OwnerObject obj) {
  StartTask([](Ref<Host> host) -> Task {
    co_await Until([=] { return host->isLoaded; });
    host->AddComponentHomeCharacterAction();
    host->InitCharacterMotion();
    const auto isSeen = [] { return !GameManager::Instance()->IsChanging() && !VX::VX_UI_PopupManager::IsAnyShown(); };
    do {
      co_await Until(isSeen);
      co_await Seconds(0.25f);  // popups open soon after the screen
    } while (!isSeen());
    if (std::exchange(Player().isLoginVoice, true)) host->SetReturnScript();
    else host->SetLoginScript();
  }(obj.Get<Host>()));
}
ACTION(RemoveComponentHomeCharacterAction, OwnerObject obj) { obj.Get<Host>()->RemoveComponentHomeCharacterAction(); }
ACTION(DeleteCharacterModelAction) {
  const Ref<CharacterManager> characters = RenderSystem::Instance()->GetCharacterManager();
  characters->Object()->SetActive(true);
  characters->CleanupHomeCharacterAll();
  for (const Ref<Host>& host : World::FindAll<Host>(Search::All)) {
    host->loading.Stop();  // who is still on her way does not come any more
    host->isLoaded = false;
  }
}

// ---- the choice between the room and the cards

ACTION(GetStartHome3dAction, bool& isHome3D) { isHome3D = HomeManager::IsChosen(); }
ACTION(SetActiveCharacterModelAction, bool isDraw) {
  RenderSystem::Instance()->GetCharacterManager()->Object()->SetActive(isDraw);
  HomeManager::Choose(isDraw);
}
ACTION(LIVE_HomeActions_GetHome2D3D, bool& is3D) { is3D = HomeManager::IsChosen(); }
ACTION(LIVE_HomeActions_SetHome2D3D, bool is3D) { HomeManager::Choose(is3D); }
}  // namespace Live
