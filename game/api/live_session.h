// A live as the game server sees it: paid for at its start, continued for coins, and rewarded at its end.
//
//   co_await LiveSession::Start(Session<BasicInGamePrepareData>(), [this](bool isStarted) { ... });
//   co_await LiveSession::Continue(core->musicGame.data.ContinueCount, [this](bool isPaid) { ... });
//   co_await LiveSession::End(StageClearType::Clear, [this](const ResponseLivePlayFinish& answer) { ... });
//
// If the server refuses something, a dialog has told the player why.
#pragma once

#include "engine/task.h"
#include "game/api/api_call.h"
#include "game/api/records/live_play.h"
#include "game/data/session/basic_in_game_prepare_data.h"
#include "game/data/session/session.h"
#include "game/framework/words.h"

namespace Live::LiveSession {
bool HasPlayer();  // false for a visitor, who has not logged in
bool IsRunning();  // from a successful Start to End; false for all lives that the server does not know

Task Start(BasicInGamePrepareData live, std::function<void(bool isStarted)> callback);
// Updates the player's coins, before the dialog that offers to continue.
Task CountCoins();
// Pays for more life. `continues`: how often the player has already continued this live.
Task Continue(int continues, std::function<void(bool isPaid)> callback);
// Reports how the live ended, also when the player has given up. The report is saved before it is sent: if the program
// ends too early, the next login sends it again. The server counts it only once.
Task End(InGame::StageClearType how, OnAnswer<Api::ResponseLivePlayFinish> counted, OnError refused = nullptr);
// The report without the song and the unit.
Api::RequestLivePlayFinish ReportOf(const InGame::InGameData& play, InGame::StageClearType how);
}  // namespace Live::LiveSession
