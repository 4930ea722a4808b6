/** True when the host started the page in development mode. */
declare var __VOSTREL_DEV__: boolean;
