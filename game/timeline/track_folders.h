// The folders in which an author sorts the tracks of a take. Playing does not use them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/fields.h"

namespace Pavorine {
struct PVGroup {
  int group_id = 0;  // 0: the root; the others are negative
  std::string group_name;
  std::vector<int> elements;  // ids of tracks and, below 0, of folders
  bool foldout = true;        // its elements are visible
  FIELDS(PVGroup, group_id, group_name, elements, foldout)
};

struct TrackFolders {
  std::vector<PVGroup> groups = {{0, "Group0", {}}};  // the first one is the root
  FIELDS(TrackFolders, groups)

  PVGroup* GetGroup(int id);
  const PVGroup* GetGroup(int id) const { return const_cast<TrackFolders*>(this)->GetGroup(id); }
  int AddGroup(std::string name = {}, int parent = 0);  // returns its id

  // `behind`: the element after which it stands; 0: the end, or the beginning with `first`.
  void AddToGroup(int element, int group, int behind = 0, bool first = false);
  void RemoveFromGroup(int element);
  bool ReplaceElement(int element, int by);  // false: it is in no folder
  // A folder can also move into one of its own folders, which then takes its place.
  void MoveToGroup(int element, int group, int behind = 0, bool first = false);
  void MoveGroupElement(int element, int behind);  // into the folder of the other element
  // Returns the tracks that were in it. Without `deleteContents` they stay, in place of the folder.
  std::vector<int> DeleteGroup(int id, bool deleteContents);

  int GetElementGroup(int element) const;               // the folder that it is in; 0 also if it is in none
  bool IsElementInGroup(int element, int group) const;  // at any depth
  // The folder directly in `group` that leads to the element. 1: it is not in the group, 2: it is directly in it.
  int GetElementRootGroup(int element, int group) const;
  int GetElementLocationIndex(int element) const;                  // its place in the order, from 1
  std::vector<int> InOrder(int group = 0) const;                   // everything, each folder before its elements
  std::vector<int> GetTrackIDsForRange(int start, int end) const;  // the tracks between two elements

  struct Heights {
    float track, foldedTrack, group;
    std::function<bool(int track)> isTrackOpen;
  };
  float GetElementsHeight(int group, const Heights& heights) const;  // of the folder with all that is visible in it
  float GetElementY(int element, const Heights& heights) const;      // its distance from the top of the list

 private:
  bool AddHeights(const PVGroup& group, int until, const Heights& heights, float& y) const;
};
}  // namespace Pavorine
