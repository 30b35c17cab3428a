addToLibrary({
  // The function is looked up among the page's own, by its name: nothing that the game says is run as a script.
  CallPageFunction(name, list) {
    let owner, found = globalThis.page;
    for (const part of UTF8ToString(name).split('.').slice(1)) {
      owner = found;
      found = owner && Object.hasOwn(owner, part) ? owner[part] : undefined;
    }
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
