// Loads the game into the page, and tells how far it has come.
'use strict';

const splash = document.getElementById('splash');
const progress = document.getElementById('progress');

function stopWith(word) {
  progress.hidden = true;
  document.getElementById('word').textContent = word;
}

/** The bar moves with the file's bytes. */
async function load(address) {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${address}: ${answer.status} ${answer.statusText}`);
  const count = reader => reader.read().then(({ value }) => {
    if (!value) return;
    progress.value += value.length;
    return count(reader);
  });
  count(answer.clone().body.getReader()).catch(() => {});
  return answer;
}

function script(address) {
  return new Promise((resolve, reject) => {
    const element = Object.assign(document.createElement('script'), { src: address, onload: resolve });
    element.onerror = () => reject(new Error(`${address} can't be loaded`));
    document.body.append(element);
  });
}

/** Folders that last: the player's files are read before the game starts, and kept whenever they change. */
function openPlayer({ FS, IDBFS }) {
  for (const folder of ['/player', '/cache']) FS.mkdir(folder);
  FS.mount(IDBFS, { autoPersist: true }, '/player');
  return new Promise(resolve => FS.syncfs(true, error => {
    if (error) console.warn('What the player had is not there: ' + error);
    resolve();
  }));
}

var Module = {
  canvas: document.getElementById('canvas'),
  noInitialRun: false,
  onFirstFrame: () => splash.classList.add('is-over'),
};

async function start() {
  const test = document.createElement('canvas').getContext('webgl2');
  if (!test) return stopWith('Pipvale draws with WebGL 2, which this browser doesn’t have or has switched off.');
  test.getExtension('WEBGL_lose_context')?.loseContext();

  const program = load('pipvale.wasm');
  const files = load('files.json').then(answer => answer.json());
  const fonts = [...document.fonts].map(font => font.load());
  Module.instantiateWasm = (imports, ready) => {
    WebAssembly.instantiateStreaming(program, imports)
      .then(({ instance, module }) => ready(instance, module), fail);
    return {};
  };
  const running = new Promise(resolve => { Module.onRuntimeInitialized = resolve; });
  await script('pipvale.js');
  await running;
  for (const [path, bytes] of Object.entries(await files)) {
    Module.FS.mkdirTree(path.slice(0, path.lastIndexOf('/')));
    Module.FS.writeFile(path, Uint8Array.from(bytes, letter => letter.charCodeAt(0)));
  }
  await openPlayer(Module);
  await Promise.allSettled(fonts);
  const host = Module.stringToNewUTF8(location.origin);
  Module._StartGame(host);
}

function fail(error) {
  console.error(error);
  stopWith('Pipvale couldn’t be loaded. Is there a connection? Reload the page to try again.');
}

start().catch(fail);
