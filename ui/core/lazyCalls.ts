type AsyncFunctions<Module> = {
  [Name in keyof Module as Module[Name] extends (...args: never[]) => Promise<unknown>
    ? Name
    : never]: Module[Name];
};

/** Wraps the async functions of a module so that its code is loaded with the first call, not at the start. */
export function lazyCalls<Module extends object>(load: () => Promise<Module>): AsyncFunctions<Module> {
  return new Proxy({} as AsyncFunctions<Module>, {
    get:
      (_, name) =>
      async (...args: unknown[]) =>
        ((await load()) as Record<PropertyKey, (...args: unknown[]) => unknown>)[name]?.(...args),
  });
}
