#pragma once

namespace Platform::LayoutTurn {

// For canvases: lays out what was marked, and tells whether there was any.
bool ArrangeMarked();
// Calls those who wait for the final sizes, and tells whether there was anybody.
bool CallAfter();

}
