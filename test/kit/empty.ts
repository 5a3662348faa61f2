// The empty script of a sheet that needs none of its own.
export {}
