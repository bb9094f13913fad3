#include "game/actions/framework/debug.h"

#include "engine/object.h"
#include "game/framework/singleton.h"

namespace VX {
void VX_Debug::LogError(std::string_view message, const Ref<Thing>& context) {
  const Thing* thing = context.Get();
  if (!thing) return engine::LogError("{0}", message);
  const Ref<Component> component = context.As<Component>();
  const Ref<GameObject> object = component ? component->Object() : context.As<GameObject>();
  engine::LogError("{0} ({1}{2})", message, ClassNameOf(typeid(*thing)), object ? " on " + object->name : "");
}
}  // namespace VX
