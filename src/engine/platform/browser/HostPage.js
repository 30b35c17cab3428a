addToLibrary({
  // The function is looked up among the page's own, by its name: nothing that the game says is run as a script.
  CallPageFunction(name, list) {
    const [, ...path] = UTF8ToString(name).split('.');
    let owner, found = globalThis.page;
    for (const part of path) [owner, found] = [found, found && Object.hasOwn(found, part) ? found[part] : undefined];
    if (typeof found !== 'function') return false;
    try {
      found.apply(owner, JSON.parse(`[${UTF8ToString(list)}]`));
      return true;
    } catch (error) {
      err(`${UTF8ToString(name)} fails: ${error.message}`);
      return false;
    }
  },
});
