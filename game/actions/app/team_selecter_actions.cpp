// Actions of state machines for the widget that chooses a team.
#include "engine/machine.h"
#include "game/app/flow/widgets/team_selecter.h"

namespace Live {
ACTION(LIVE_TeamSelecter_ChangeTeam, OwnerObject _teamSelecterObject, int _setTeamId) {
  _teamSelecterObject.Get<TeamSelecter>()->ChangeByData(_setTeamId);
}
ACTION(LIVE_TeamSelecter_GetCurrentTeam, OwnerObject _teamSelecterObject, int& _getTeamId) {
  _getTeamId = _teamSelecterObject.Get<TeamSelecter>()->currentData();
}
STAYING_ACTION(LIVE_TeamSelecter_OnChangedTeamEvent, OwnerObject _teamSelecterObject, Out<int> _selectedTeamId,
               EventName _changedTeamEvent) {
  _teamSelecterObject.Get<TeamSelecter>()->onChanged.Add(this, [=, this](int teamId) {
    _selectedTeamId = teamId;
    Send(_changedTeamEvent);
  });
}
}  // namespace Live
