// Shows the mistakes of the templates above everything else, so that nobody overlooks a screen that is missing for
// them.
#pragma once

class Object;

void ShowTemplateMistakes(Object& root);
