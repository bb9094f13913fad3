// The handle of a popup's template, and a component that holds one, so that a document can name the popups of a screen.
#pragma once

#include "engine/object.h"
#include "game/resources/res_object.h"

namespace VX {
class VX_PopupObject : public VX_ResObject {
  FIELDS_OF(VX_PopupObject, VX_ResObject)

 public:
  using VX_ResObject::VX_ResObject;
};

class VX_PopupResourceLoader : public Component {
  FIELDS_OF(VX_PopupResourceLoader, Component, popupObject_)

 public:
  const VX_PopupObject& PopupObject() const { return popupObject_; }

 private:
  VX_PopupObject popupObject_;
};
}  // namespace VX
