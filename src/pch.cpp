// Carries the precompiled header that all targets share; holds no code.
