#pragma once

namespace Tovanel::UI {

// From now on the patch agent makes its offer that can be put off by the window "DownloadConfirmUI".
void OfferDownloadsByWindow();

}
