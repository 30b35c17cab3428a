// The page is the game's window: what happens on it is told to the game, which reads it with its next frame.
addToLibrary({
  $windowKinds: { moved: 0, down: 1, up: 2 },

  OpenPage__deps: ['$windowKinds', '$pageDensity', '$stackSave', '$stackRestore', '$stringToUTF8OnStack'],
  OpenPage() {
    const canvas = Module.canvas;
    const withText = (text, tell) => {
      const stack = stackSave();
      tell(stringToUTF8OnStack(text));
      stackRestore(stack);
    };

    // Sharp enough everywhere, and not more than small machines can fill.
    const mostPixels = 6e6;
    const fit = () => {
      const { clientWidth, clientHeight } = canvas;
      const density = Math.min(window.devicePixelRatio, Math.sqrt(mostPixels / Math.max(1, clientWidth * clientHeight)));
      const width = Math.round(clientWidth * density), height = Math.round(clientHeight * density);
      if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
      _TellResized();
      // The new canvas is empty until then.
      _PlayFrame(true);
    };
    new ResizeObserver(fit).observe(canvas);
    window.addEventListener('resize', fit);
    // Turned round, the page is as large as before, but the notch is on its other side.
    screen.orientation?.addEventListener('change', fit);
    fit();

    // The first finger plays, others don't disturb it.
    let finger = null;
    const pointer = kind => event => {
      if (kind === windowKinds.down) finger ??= event.pointerId;
      if (event.pointerId !== (finger ?? event.pointerId)) return;
      const density = pageDensity();
      const button = [0, 2, 1][event.button] ?? 0;
      const isFinger = event.pointerType === 'touch';
      _TellPointer(kind, event.offsetX * density, canvas.height - event.offsetY * density, button, isFinger);
      if (kind === windowKinds.down) canvas.setPointerCapture(finger);
      if (kind !== windowKinds.up) return;
      finger = null;
      // Only while it tells of a touch a browser lets the game ask for a keyboard, a window or the clipboard.
      _PlayFrame(true);
      if (Module.typing.isWanted && event.pointerType !== 'mouse') Module.typing.blur();
      if (Module.typing.isWanted) Module.typing.focus();
    };
    canvas.addEventListener('pointermove', pointer(windowKinds.moved));
    canvas.addEventListener('pointerdown', pointer(windowKinds.down));
    canvas.addEventListener('pointerup', pointer(windowKinds.up));
    canvas.addEventListener('pointercancel', event => {
      if (event.pointerId !== finger) return;
      finger = null;
      _TellPointerLost();
    });
    // Neither a menu nor a magnifier.
    for (const kind of ['contextmenu', 'touchstart'])
      canvas.addEventListener(kind, event => event.preventDefault(), { passive: false });
    canvas.addEventListener('wheel', event => {
      event.preventDefault();
      const notch = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 100 : 3;
      _TellWheel(-event.deltaX / notch, -event.deltaY / notch);
    }, { passive: false });

    const key = isDown => event => {
      if (event.isComposing) return;
      const hasControl = event.ctrlKey || event.metaKey;
      // The browser tells of the text with the event "paste".
      if (hasControl && event.key.toLowerCase() === 'v') return;
      withText(event.key, name => _TellKey(isDown, name, event.shiftKey, hasControl));
      // An open text field tells itself what is typed.
      const isLetter = [...event.key].length === 1 && !hasControl;
      if (isDown && isLetter && !Module.typing.isWanted) withText(event.key, _TellTyped);
      // The button of a note is reached by it too.
      const leaves = event.key === 'Tab' && document.querySelector('.note button');
      if (!leaves && ['Tab', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Backspace'].includes(event.key))
        event.preventDefault();
      if (isDown && hasControl) _PlayFrame(true);
    };
    window.addEventListener('keydown', key(true));
    window.addEventListener('keyup', key(false));

    // The phone's back key, or a swipe from the edge, is the game's: it finds a page that is only there to be left.
    // Browsers pass over one that was made without a touch, and so the first touch after each "back" makes another.
    const catchBack = state => history.pushState(state, '');
    canvas.addEventListener('pointerdown', () => history.state === 'playing' || catchBack('playing'));
    window.addEventListener('popstate', () => {
      for (const isDown of [true, false]) withText('Escape', name => _TellKey(isDown, name, false, false));
      catchBack('');
    });

    // Phones show their keyboard for a field only. It holds what the game's own field does; what the keyboard changes
    // there, also in the middle of a word, the game hears as keys.
    const field = Module.typing = document.createElement('input');
    Object.assign(field, { className: 'typing', autocomplete: 'off', autocapitalize: 'off', spellcheck: false, enterKeyHint: 'done', tabIndex: -1 });
    field.setAttribute('autocorrect', 'off');
    field.setAttribute('aria-label', 'Text for the game');
    field.known = '';
    field.addEventListener('input', () => {
      const before = [...field.known], now = [...field.value];
      let same = 0;
      while (same < before.length && before[same] === now[same]) ++same;
      for (let i = same; i < before.length; ++i) withText('Backspace', name => _TellKey(true, name, false, false));
      if (same < now.length) withText(now.slice(same).join(''), _TellTyped);
      field.known = field.value;
    });
    field.addEventListener('compositionstart', () => { field.isComposing = true; });
    field.addEventListener('compositionend', () => { field.isComposing = false; });
    window.addEventListener('paste', event => {
      event.preventDefault();
      withText(event.clipboardData.getData('text/plain'), _TellPasted);
    });
    document.body.append(field);
    window.visualViewport?.addEventListener('resize', () => field.isWanted && field.scrollIntoView({ block: 'center' }));

    window.addEventListener('focus', () => _TellFocus(true));
    window.addEventListener('blur', () => _TellFocus(false));
    // Nobody touches the screen while the opponent thinks. Whenever the page is hidden, the browser forgets this.
    const stayAwake = () => navigator.wakeLock?.request('screen').catch(() => {});
    canvas.addEventListener('pointerdown', stayAwake, { once: true });
    // A page that nobody sees has no frames, but goes on hearing from the server.
    let hiddenFrames;
    document.addEventListener('visibilitychange', () => {
      _TellHidden(document.hidden);
      clearInterval(hiddenFrames);
      if (document.hidden) hiddenFrames = setInterval(() => _PlayFrame(false), 1000);
      else stayAwake();
      _PlayFrame(!document.hidden);
    });
    canvas.addEventListener('webglcontextlost', event => event.preventDefault());
    canvas.addEventListener('webglcontextrestored', () => _TellGraphicsBack());
  },

  // Pixels of the game to one of the page's.
  $pageDensity: () => Module.canvas.width / Math.max(1, Module.canvas.clientWidth),
  PageWidth: () => Module.canvas.width,
  PageHeight: () => Module.canvas.height,
  PageDpi__deps: ['$pageDensity'],
  PageDpi: () => 96 * pageDensity(),

  // What notches and rounded corners cover, in pixels: 0 left, 1 top, 2 right, 3 bottom.
  PageInset__deps: ['$pageDensity'],
  PageInset(side) {
    const name = ['left', 'top', 'right', 'bottom'][side];
    const covered = parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--covered-' + name));
    return (covered || 0) * pageDensity();
  },

  // The page's field lies where the game draws its own, so that the browser keeps it in sight.
  PageTakesText__deps: ['$pageDensity'],
  PageTakesText(text, left, bottom, width, height) {
    const { typing, canvas } = Module, density = pageDensity();
    const box = { left, top: canvas.height - bottom - height, width, height };
    for (const [side, length] of Object.entries(box)) typing.style[side] = length / density + 'px';
    typing.known = UTF8ToString(text);
    if (typing.value !== typing.known && !typing.isComposing) typing.value = typing.known;
    if (typing.isWanted) return;
    typing.isWanted = true;
    typing.focus();
  },
  PageTakesNoText() {
    Module.typing.isWanted = false;
    Module.typing.blur();
    // Some browsers leave the page where the keyboard has pushed it.
    window.scrollTo(0, 0);
  },

  // Phones without it have small bars, and are asked in vain.
  IsPageFullScreen: () => !!document.fullscreenElement,
  PageFullScreen(isOn) {
    if (!isOn) return void document.exitFullscreen?.();
    const fill = () => document.documentElement.requestFullscreen?.({ navigationUI: 'hide' });
    // A finger that has only just come down isn't enough for some.
    fill()?.catch(() => window.addEventListener('pointerup', () => fill().catch(error => {
      err('The screen stays as it is: ' + error.message);
    }), { once: true }));
  },
});
