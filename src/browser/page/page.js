// Loads the game into the page, and tells how far it has come.
'use strict';

const splash = document.getElementById('splash');
const progress = document.getElementById('progress');

const isTooOld = 'This browser is too old for Pipvale. Its newest version can play.';

function stopWith(word) {
  splash.classList.remove('is-over');
  progress.hidden = true;
  document.getElementById('word').textContent = word;
}

/** Whoever has been here before has nearly all there is, and needs no bar. */
const isFirstVisit = performance.getEntriesByType('resource').every(({ transferSize, encodedBodySize }) =>
  !(transferSize < encodedBodySize));
progress.hidden = !isFirstVisit;

/** The bar moves with the file's bytes. */
async function load(address) {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${address}: ${answer.status} ${answer.statusText}`);
  if (!isFirstVisit) return answer;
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

/** Their sizes stand before the files. */
function unpack(bytes) {
  const { FS } = Module;
  let at = 4 + new DataView(bytes).getUint32(0, true);
  const sizes = JSON.parse(new TextDecoder().decode(bytes.slice(4, at)));
  for (const [path, size] of Object.entries(sizes)) {
    FS.mkdirTree(path.slice(0, path.lastIndexOf('/')));
    FS.writeFile(path, new Uint8Array(bytes, at, size), { canOwn: true });
    at += size;
  }
}

var Module = {
  canvas: document.getElementById('canvas'),
  // Behind the addresses of pictures and sounds. Browsers keep them until it is another one.
  version: '?v=VERSION',
  printErr: text => console[text.startsWith('Warning: ') ? 'warn' : 'error'](text),
  onFirstFrame() {
    performance.mark('splash');
    splash.classList.add('is-over');
    if (!keepsTexts()) note('This browser keeps nothing here: after a reload you are a new guest, without your coins.');
  },
};

function keepsTexts() {
  try {
    return !!localStorage;
  } catch {
    return false;
  }
}

async function start() {
  if (!window.WebAssembly)
    return stopWith('Pipvale needs WebAssembly, which this browser doesn’t have. On an iPhone, Lockdown Mode switches it off.');
  if (!window.OffscreenCanvas) return stopWith(isTooOld);
  const program = load('pipvale.wasm');
  const files = load('files.bin').then(answer => answer.arrayBuffer());
  const fonts = [...document.fonts].map(font => font.load());
  Module.instantiateWasm = (imports, ready) => {
    WebAssembly.instantiateStreaming(program, imports)
      .then(({ instance, module }) => ready(instance, module), fail);
    return {};
  };
  const running = new Promise(resolve => { Module.onRuntimeInitialized = resolve; });
  await script('pipvale.js');
  await running;
  unpack(await files);
  await Promise.allSettled(fonts);
  const lessMotion = matchMedia('(prefers-reduced-motion: reduce)');
  lessMotion.onchange = () => Module._ReduceMotion(lessMotion.matches);
  lessMotion.onchange();
  const host = Module.stringToNewUTF8(location.origin);
  if (!Module._StartGame(host, location.hash === '#testers'))
    stopWith('Pipvale draws with WebGL 2, which this browser doesn’t have or has switched off.');
}

function fail(error) {
  console.error(error);
  stopWith(error instanceof WebAssembly.CompileError
    ? isTooOld : 'Pipvale couldn’t be loaded. Is there a connection? Reload the page to try again.');
}

// What the game can't survive; its own mistakes it handles itself.
window.addEventListener('error', ({ error }) => {
  if (!(error instanceof WebAssembly.RuntimeError)) return;
  stopWith('The game has stopped. Reload the page to go on where you were.');
});

// Browsers take the graphics away for a moment, and sometimes for good.
let isDark;
Module.canvas.addEventListener('webglcontextlost', () => {
  isDark = setTimeout(() => stopWith('The picture is gone. Reload the page to go on where you were.'), 8000);
});
Module.canvas.addEventListener('webglcontextrestored', () => {
  clearTimeout(isDark);
  splash.classList.add('is-over');
});

start().catch(fail);
