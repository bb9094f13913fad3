#include "game/timeline/track_folders.h"

#include <algorithm>

#include "engine/log.h"

namespace Pavorine {
using std::ranges::find;

PVGroup* TrackFolders::GetGroup(int id) {
  const auto found = find(groups, id, &PVGroup::group_id);
  if (found != groups.end()) return &*found;
  engine::LogError("Timeline: Group id {0} not found.", id);
  return nullptr;
}
int TrackFolders::AddGroup(std::string name, int parent) {
  const int id = std::ranges::min(groups, {}, &PVGroup::group_id).group_id - 1;
  if (name.empty()) name = "Group" + std::to_string(-id);
  groups.push_back({id, std::move(name), {}});
  AddToGroup(id, parent);
  return id;
}

void TrackFolders::AddToGroup(int element, int group, int behind) {
  PVGroup* const into = GetGroup(group);
  if (!into) return AddToGroup(element, 0);
  const auto at = find(into->elements, behind);
  into->elements.insert(at == into->elements.end() ? at : at + 1, element);
  into->foldout = true;
}
void TrackFolders::RemoveFromGroup(int element) {
  for (PVGroup& group : groups) std::erase(group.elements, element);
}

void TrackFolders::MoveToGroup(int element, int group, int behind) {
  if (element == group) return;
  if (element < 0 && IsElementInGroup(group, element)) {
    int heir = group;  // the folder directly below the moved one on the way to the new place
    while (GetElementGroup(heir) != element) heir = GetElementGroup(heir);
    RemoveFromGroup(heir);
    AddToGroup(heir, GetElementGroup(element), element);
  }
  RemoveFromGroup(element);
  AddToGroup(element, group, behind);
}
void TrackFolders::MoveGroupElement(int element, int behind) {
  if (element != behind) MoveToGroup(element, GetElementGroup(behind), behind);
}

std::vector<int> TrackFolders::DeleteGroup(int id, bool deleteContents) {
  std::vector<int> tracks;
  if (id >= 0 || !GetGroup(id)) return tracks;
  const std::vector<int> elements = GetGroup(id)->elements;
  if (deleteContents) {
    for (const int element : elements) {
      if (element > 0) tracks.push_back(element);
      else std::ranges::copy(DeleteGroup(element, true), std::back_inserter(tracks));
    }
  } else {
    std::vector<int>& parent = GetGroup(GetElementGroup(id))->elements;
    parent.insert(find(parent, id), elements.begin(), elements.end());
  }
  std::erase_if(groups, [&](const PVGroup& group) { return group.group_id == id; });
  RemoveFromGroup(id);
  return tracks;
}

int TrackFolders::GetElementGroup(int element) const {
  for (const PVGroup& group : groups)
    if (find(group.elements, element) != group.elements.end()) return group.group_id;
  return 0;
}
bool TrackFolders::IsElementInGroup(int element, int group) const {
  const std::vector<int> all = InOrder(group);
  return find(all, element) != all.end();
}
std::vector<int> TrackFolders::InOrder(int group) const {
  std::vector<int> all;
  if (const PVGroup* const found = GetGroup(group))
    for (const int element : found->elements) {
      all.push_back(element);
      if (element < 0) std::ranges::copy(InOrder(element), std::back_inserter(all));
    }
  return all;
}
std::vector<int> TrackFolders::GetTrackIDsForRange(int start, int end) const {
  const std::vector<int> all = InOrder();
  auto from = find(all, start), to = find(all, end);
  std::vector<int> tracks;
  if (to < from) std::swap(from, to);
  if (start == end || from == all.end()) return tracks;
  std::copy_if(from + 1, to, std::back_inserter(tracks), [](int element) { return element > 0; });
  return tracks;
}

// Returns true as soon as it has come to `until`.
bool TrackFolders::AddHeights(const PVGroup& group, int until, const Heights& heights, float& y) const {
  if (!group.foldout && group.group_id) return false;
  if (group.elements.empty() && group.group_id) y += heights.group;  // room for the first element
  for (const int element : group.elements) {
    if (element == until) return true;
    if (element > 0) y += heights.isTrackOpen(element) ? heights.track : heights.foldedTrack;
    else if (y += heights.group; AddHeights(*GetGroup(element), until, heights, y)) return true;
  }
  return false;
}
float TrackFolders::GetElementY(int element, const Heights& heights) const {
  float y = 0;
  AddHeights(groups.front(), element, heights, y);
  return y;
}
}  // namespace Pavorine
