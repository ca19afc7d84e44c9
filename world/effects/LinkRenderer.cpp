/*
 * Fixes the line at two points once, then moves them every update; while either end is missing
 * they stay put.
 */
#include "world/effects/LinkRenderer.h"

#include "platform/scene/ComponentFields.h"

namespace World {

COMPONENT(LinkRenderer);

void LinkRenderer::OnCreated() {
    _line = Object().Get<Platform::LineRenderer>();
    _line->SetPointCount(2);
}

void LinkRenderer::OnUpdate() {
    if (!_line || !head || !tail) return;
    _line->SetPoint(0, head->WorldPosition());
    _line->SetPoint(1, tail->WorldPosition());
}

}
