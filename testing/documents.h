// Objects from documents that stand in a test.
#pragma once

#include <gtest/gtest.h>

#include "engine/detail/document.h"
#include "engine/object.h"

namespace engine {
// Parses JSON into a template that stays until the caller destroys it, or, with ObjectFrom, into a
// copy whose template is destroyed right away.
inline Ref<GameObject> TemplateFrom(std::string_view text) {
  ObjectDocument document;
  // An unreadable document fails the test but does not stop it here.
  EXPECT_TRUE(ReadDocument(Json(text), document));
  return MakeTemplate(document);
}
inline Ref<GameObject> ObjectFrom(std::string_view text, const Ref<GameObject>& parent = nullptr) {
  const Ref<GameObject> original = TemplateFrom(text), object = Copy(original, parent);
  original->Destroy();
  return object;
}
}  // namespace engine
