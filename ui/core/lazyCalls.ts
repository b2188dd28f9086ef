type AsyncFunctions<Module> = {
  [Name in keyof Module as Module[Name] extends (...args: never[]) => Promise<unknown>
    ? Name
    : never]: Module[Name];
};

/** The async functions of a module whose code is loaded with the first call: for what no start of the window needs. */
export function lazyCalls<Module extends object>(load: () => Promise<Module>): AsyncFunctions<Module> {
  return new Proxy({} as AsyncFunctions<Module>, {
    get:
      (_, name) =>
      async (...args: unknown[]) =>
        ((await load()) as Record<PropertyKey, (...args: unknown[]) => unknown>)[name]?.(...args),
  });
}
