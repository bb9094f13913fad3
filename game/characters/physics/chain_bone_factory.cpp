#include "game/characters/physics/chain_bone_factory.h"

#include <algorithm>
#include <unordered_map>

#include <glm/gtc/quaternion.hpp>

namespace Live {
quat ToRotation(const vec4& xyzw) {
  const float length = glm::length(xyzw);
  return length > 0 ? quat(xyzw.w, xyzw.x, xyzw.y, xyzw.z) / length : quat(1, 0, 0, 0);
}

namespace {
template <class T> Ref<T> GetOrAdd(const Ref<GameObject>& object) {
  const Ref<T> there = object->Get<T>();
  return there ? there : object->Add<T>();
}

class Factory {
 public:
  explicit Factory(const ModelRoots& roots) : roots_{roots.body, roots.head} {}

  void AddCapsules(const std::vector<CapsuleColliderParameter>& parameters) {
    for (const CapsuleColliderParameter& one : parameters) {
      const Ref<GameObject> bone = Find(one.setRootType_, one.boneName_);
      const Ref<GameObject> child = Find(one.setRootType_, one.childBoneName_);
      if (!bone || !child) {
        LogWarning("there is no capsule from {0} to {1}", one.boneName_, one.childBoneName_);
        continue;
      }
      const Ref<CapsuleCollider> capsule = capsules_[one.boneName_] = GetOrAdd<CapsuleCollider>(bone);
      capsule->SetUp(child, one.radious_, one.offsetPosition_);
    }
  }

  void AddBone(const ChainBoneParameter& one) {
    Ref<GameObject> object = Find(one.setRootType_, one.boneName_);
    if (!object) {
      object = Make(one.setRootType_, one.boneName_, one.parentName_, one.localPosition_, one.localRotation_);
      if (!object) return;
      object->localScale = one.localScale_;
    }
    const Ref<ChainBone> bone = GetOrAdd<ChainBone>(object);
    bone->SetParameter(one);
    bone->restrictionParentTransform_ = roots_[size_t(one.setRootType_)];
    bone->capsule.clear();
    for (const std::string& name : one.capsuleNames_)
      if (const auto found = capsules_.find(name); found != capsules_.end()) bone->capsule.push_back(found->second);
    bone->SetLocators(Locators(one));
    if (bones_.try_emplace(one.boneName_, bone).second) made.push_back(bone);
  }

  void Link(const ChainlinkParameter& one) {
    const auto find = [this](const std::string& name) {
      const auto found = bones_.find(name);
      return found == bones_.end() ? nullptr : found->second;
    };
    const Ref<ChainBone> self = find(one.selfName_);
    if (!self) return;
    const Ref<ChainBone> child = find(one.childName_);
    self->ChildJoint = child && child->Object()->Parent() == self->Object() ? child : nullptr;
    self->LeftJoint = find(one.leftName_);
    self->RightJoint = find(one.rightName_);
    self->LeftLength = one.leftLength_;
    self->RightLength = one.rightLength_;
  }

  ChainBones made;

 private:
  Ref<GameObject> Find(int root, const std::string& name) const {
    if (root < 0 || root >= 2 || !roots_[root] || name.empty()) return nullptr;
    return roots_[root]->name == name ? roots_[root] : roots_[root]->GetBelow(name);
  }
  Ref<GameObject> Make(int root, const std::string& name, const std::string& parentName, const vec3& position,
                       const vec4& rotation) const {
    const Ref<GameObject> parent = Find(root, parentName);
    if (!parent) return nullptr;
    const Ref<GameObject> made = GameObject::Make(name, parent);
    made->localPosition = position;
    made->SetLocalRotation(ToRotation(rotation));
    return made;
  }
  std::vector<Ref<GameObject>> Locators(const ChainBoneParameter& one) const {
    std::vector<Ref<GameObject>> all;
    for (size_t i = 0; i < one.legLocatorNames_.size(); ++i) {
      const std::string& name = one.legLocatorNames_[i];
      all.push_back(Find(one.setRootType_, name));
      const bool hasPlace = i < one.locatorParentNames_.size() && i < one.locatorLocalPositions_.size() &&
                            i < one.locatorLocalRotations_.size();
      if (!all.back() && hasPlace)
        all.back() = Make(one.setRootType_, name, one.locatorParentNames_[i], one.locatorLocalPositions_[i],
                          one.locatorLocalRotations_[i]);
    }
    return all;
  }

  const Ref<GameObject> roots_[2];
  std::unordered_map<std::string, Ref<CapsuleCollider>> capsules_;
  std::unordered_map<std::string, Ref<ChainBone>> bones_;
};
}  // namespace

// Parents move before their children, whatever the order of the file is.
static void Finish(ChainBones& bones) {
  const auto depth = [](const Ref<ChainBone>& bone) {
    int above = 0;
    for (Ref<GameObject> at = bone->Object()->Parent(); at; at = at->Parent()) ++above;
    return above;
  };
  std::ranges::stable_sort(bones, {}, depth);
  for (const Ref<ChainBone>& bone : bones) bone->Setup();
}

ChainBones CreateChainBones(const ModelRoots& roots, const ChainBoneParameters& parameters) {
  Factory factory(roots);
  if (parameters.capsules) factory.AddCapsules(parameters.capsules->parameters_);
  if (!parameters.bones || !parameters.links) return {};
  for (const ChainBoneParameter& bone : parameters.bones->parameters_) factory.AddBone(bone);
  for (const ChainlinkParameter& link : parameters.links->parameters_) factory.Link(link);
  Finish(factory.made);
  return std::move(factory.made);
}

// ---- without files

// From the front by her left, for both kinds of names: "P_Spr_L_F1_skirt", "P_Cos_L_F1_skirt".
static constexpr const char* kAround[] = {"F", "L_F1", "L_F2", "L_F",  "L_S", "L_B2", "L_B1", "L_B",
                                          "B", "R_B",  "R_B1", "R_B2", "R_S", "R_F",  "R_F2", "R_F1"};

static std::vector<ChainBones> FindStrands(const Ref<GameObject>& hips) {
  std::vector<ChainBones> strands;
  for (const char* kind : {"Spr", "Cos"})
    for (const char* place : kAround)
      for (const Ref<GameObject>& child : hips->Children()) {
        const bool fits = child->name.find("P_") != std::string::npos &&
                          child->name.find(Format("{0}_{1}_skirt", kind, place)) != std::string::npos;
        if (!fits) continue;
        ChainBones& strand = strands.emplace_back();
        for (Ref<GameObject> joint = child; joint; joint = joint->Child(0))
          strand.push_back(GetOrAdd<ChainBone>(joint));
        break;
      }
  return strands;
}

ChainBones FindSkirtBones(const ModelRoots& roots) {
  std::vector<Ref<CapsuleCollider>> capsules;
  for (const Ref<GameObject>& root : {roots.head, roots.body})
    if (root)
      for (const Ref<CapsuleCollider>& one : root->GetAllBelow<CapsuleCollider>()) capsules.push_back(one);
  for (const Ref<CapsuleCollider>& one : capsules)
    if (one->Object()->name == "Hips") one->ChangeRadius(0.08f, 0);

  const std::vector<ChainBones> strands = FindStrands(roots.body);
  ChainBones all;
  for (size_t i = 0; i < strands.size(); ++i) {
    const ChainBones& left = strands[(i + 1) % strands.size()];
    const ChainBones& right = strands[(i + strands.size() - 1) % strands.size()];
    for (size_t depth = 0; depth < strands[i].size(); ++depth) {
      const Ref<ChainBone>& bone = strands[i][depth];
      bone->capsule = capsules;
      bone->ChildJoint = depth + 1 < strands[i].size() ? strands[i][depth + 1] : nullptr;
      bone->LeftJoint = depth < left.size() ? left[depth] : nullptr;
      bone->RightJoint = depth < right.size() ? right[depth] : nullptr;
      all.push_back(bone);
    }
  }
  Finish(all);
  return all;
}
}  // namespace Live
