export function registerKasaIpc(): void {}
