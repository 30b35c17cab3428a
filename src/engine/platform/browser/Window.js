// The page is the game's window: what happens on it is told to the game, which reads it with its next frame.
addToLibrary({
  $windowKinds: { moved: 0, down: 1, up: 2 },

  OpenPage__deps: ['$windowKinds', '$stackSave', '$stackRestore', '$stringToUTF8OnStack'],
  OpenPage() {
    const canvas = Module.canvas;
    const withText = (text, tell) => {
      const stack = stackSave();
      tell(stringToUTF8OnStack(text));
      stackRestore(stack);
    };

    const fit = () => {
      const density = window.devicePixelRatio;
      canvas.width = Math.round(canvas.clientWidth * density);
      canvas.height = Math.round(canvas.clientHeight * density);
      _TellResized();
    };
    new ResizeObserver(fit).observe(canvas);
    fit();

    const pointer = kind => event => {
      if (!event.isPrimary) return;
      const density = canvas.width / Math.max(1, canvas.clientWidth);
      if (kind === windowKinds.down) {
        canvas.setPointerCapture(event.pointerId);
        event.preventDefault();
      }
      const button = [0, 2, 1][event.button] ?? 0;
      const isFinger = event.pointerType === 'touch';
      _TellPointer(kind, event.offsetX * density, canvas.height - event.offsetY * density, button, isFinger);
    };
    canvas.addEventListener('pointermove', pointer(windowKinds.moved));
    canvas.addEventListener('pointerdown', pointer(windowKinds.down));
    canvas.addEventListener('pointerup', pointer(windowKinds.up));
    canvas.addEventListener('pointercancel', pointer(windowKinds.up));
    canvas.addEventListener('contextmenu', event => event.preventDefault());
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
      if (['Tab', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Backspace'].includes(event.key))
        event.preventDefault();
    };
    window.addEventListener('keydown', key(true));
    window.addEventListener('keyup', key(false));

    // Phones show their keyboard for a field only.
    const field = Module.typing = document.createElement('input');
    field.className = 'typing';
    field.autocomplete = field.autocapitalize = 'off';
    field.addEventListener('input', event => {
      if (event.isComposing) return;
      const text = field.value;
      field.value = '';
      if (text) withText(text, _TellTyped);
    });
    field.addEventListener('compositionend', () => field.dispatchEvent(new Event('input')));
    window.addEventListener('paste', event => {
      event.preventDefault();
      withText(event.clipboardData.getData('text/plain'), _TellPasted);
    });
    document.body.append(field);

    window.addEventListener('focus', () => _TellFocus(true));
    window.addEventListener('blur', () => _TellFocus(false));
    document.addEventListener('visibilitychange', () => _TellHidden(document.hidden));
    canvas.addEventListener('webglcontextlost', event => event.preventDefault());
    canvas.addEventListener('webglcontextrestored', () => _TellGraphicsBack());
  },

  PageWidth: () => Module.canvas.width,
  PageHeight: () => Module.canvas.height,
  PageDpi: () => 96 * window.devicePixelRatio,

  // What notches and rounded corners cover, in pixels: 0 left, 1 top, 2 right, 3 bottom.
  PageInset(side) {
    const name = ['left', 'top', 'right', 'bottom'][side];
    const covered = parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--covered-' + name));
    return (covered || 0) * window.devicePixelRatio;
  },

  // Phones show the keyboard only as an answer to a touch: the game asks for it in the frame after one.
  PageTakesText(isOn) {
    if (isOn) Module.typing.focus({ preventScroll: true });
    else Module.typing.blur();
  },

  IsPageFullScreen: () => !!document.fullscreenElement,
  PageFullScreen(isOn) {
    const change = isOn ? document.documentElement.requestFullscreen?.() : document.exitFullscreen?.();
    change?.catch(error => err('The screen stays as it is: ' + error.message));
  },
});
