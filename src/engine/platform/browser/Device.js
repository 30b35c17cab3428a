addToLibrary({
  BrowserName__deps: ['$stringToNewUTF8'],
  BrowserName: () => stringToNewUTF8(navigator.userAgent),
  BrowserMemory: () => (navigator.deviceMemory ?? 4) * 1024,

  // 0 unknown, 1 charging, 2 discharging, 3 full; not every browser tells.
  BatteryLevel: () => Module.battery?.level ?? -1,
  BatteryState: () => !Module.battery ? 0 : Module.battery.level === 1 ? 3 : Module.battery.charging ? 1 : 2,
  WatchBattery() {
    navigator.getBattery?.().then(battery => Module.battery = battery, () => {});
  },

  // Not every browser tells.
  IsConnectionMobile: () => navigator.connection?.type === 'cellular',

  OpenAddress: address => { window.open(UTF8ToString(address), '_blank', 'noopener'); },
  CopyText(text) {
    const copied = UTF8ToString(text);
    if (navigator.clipboard) return void navigator.clipboard.writeText(copied).catch(() => {});
    // Pages that aren't encrypted have only this way.
    const copy = event => {
      event.clipboardData.setData('text/plain', copied);
      event.preventDefault();
    };
    document.addEventListener('copy', copy);
    document.execCommand('copy');
    document.removeEventListener('copy', copy);
  },
});
