import type { Plugin } from 'vite';

export const localService = (): Plugin => ({ name: 'local-service' });
