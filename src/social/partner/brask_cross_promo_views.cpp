/*
 * Ties the object references of both popup views to their field names; the strings are the keys,
 * so they may differ from the members.
 */
#include "social/partner/brask_cross_promo_views.h"

#include "engine/templates/fields.h"

namespace velkor::social {

void Describe(Fields& f, CrossPromoSimple& view) {
  f("Title", view.title)("Background", view.background)("Description", view.description);
  f("Button", view.button)("ButtonText", view.buttonText);
}

void Describe(Fields& f, CrossPromoMultilink5& view) {
  f("Backgrounds", view.backgrounds)("Buttons", view.buttons)("Texts", view.texts);
}

}  // namespace velkor::social
