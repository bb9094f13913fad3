// Makes the objects that documents describe.
#pragma once

#include <deque>
#include <span>

#include "engine/core/core.h"
#include "engine/core/records/document_source.h"

namespace engine {
// Merges the document of each object with the templates that it is `like`, and makes one object in each step. When all
// are there, the components get their values, because these refer to other objects.
class ObjectMaker {
 public:
  void Add(const ObjectDocument& document, Scene* scene);
  bool Step();                                            // false: everything is done
  std::string PlaceOf(const Component& component) const;  // the file and line that set its values

  GameObject* root = nullptr;  // the last one that was added
  Mistakes mistakes;

 private:
  // A template, and the template that uses it.
  struct Model {
    std::shared_ptr<const ObjectDocument> document;
    const Model* within;
    int depth;
  };
  // One of the documents that describe an object. Later layers change what earlier ones set: first the template, then
  // the document that is `like` it.
  struct Layer {
    const ObjectDocument* document;
    const Model* within;
    vec2 room;  // the size of the parent in this document
    int Depth() const { return within ? within->depth : 0; }
  };
  using Layers = std::vector<Layer>;
  struct Child {
    Layers layers;
    std::vector<std::vector<Layers>> guests;  // children from documents whose template puts them `inside` this one
  };
  struct Planned {
    Child child;
    GameObject* parent;
    Scene* scene;
  };
  // Values for a component, or for one field of a component below `object`.
  struct Assignment {
    Ref<GameObject> object;
    Ref<Component> component;
    InstanceDocument values;
    std::string_view field;
    int depth;
    // Styles come first, so that other fields can change them.
    int Order() const { return depth * 2 + (field == "style"); }
  };

  // ---- which documents describe an object

  void AddLayers(const ObjectDocument& document, const Model* within, const vec2& room, Layers& layers);
  static std::string_view NameOf(const Layers& layers);
  static bool HasChild(const std::vector<Child>& children, std::string_view name);
  // Children of the same name are matched in order. New ones go into the child `inside`, if it has a name.
  void AddChildren(std::vector<Layers> added, std::string_view inside, std::vector<Child>& children);

  // ---- making it

  void Make(const Planned& planned);
  void SetPlain(GameObject& object, const ObjectDocument& document, const vec2& room);
  // If there are several components of one class, they are matched in order.
  void AddComponents(GameObject& object, const std::vector<InstanceDocument>& instances, std::span<const Layer> layers);

  // ---- values

  // Passes a value on to the fields that the template names: "Mark/Label/Text.message" of a component, or "Window.size"
  // of an object.
  void Give(GameObject& object, const InstanceDocument& given, std::span<const Layer> layers);
  // Returns a document that sets only this field of an object below.
  ObjectDocument WithField(std::string_view path, std::string_view field, const InstanceDocument& given);
  void Fill(Assignment& assignment);

  std::deque<Model> models_;
  std::deque<ObjectDocument> given_;  // made by WithField
  std::vector<Planned> planned_;      // the next one is at the end
  std::vector<Assignment> assignments_;
  size_t filled_ = 0;  // how many of them are done
};
}  // namespace engine
