import { getEnvVar, isSwitchedOn } from '@/core/settings';
import { nativeServices } from '@/platform/native-services';
import type { LocalNotice, NativePushSdk } from '@/platform/phone-services';
import { Platform } from '@/platform/platform';
import { extractDeepLinkFromExtras } from './deep-link';

const PREFIX = '[JPushService]';
const POLL_MS = 500;

type OpenHandler = (deepLink: string) => void;
type Extras = LocalNotice['extras'];

/**
 * Push notifications on Android, for the phone client, which calls `init`. Before it, and on other platforms, nothing reaches
 * the SDK.
 */
export class JPushService {
  private sdk: NativePushSdk | null = null;
  private sequence = 0;
  private openHandler: OpenHandler | null = null;
  /** The link of a notification that was opened before there was a handler. */
  private pendingLink: string | null = null;
  private lastOpened: string | null = null;
  private waitingForId: ((id: string) => void)[] = [];

  init(): void {
    const sdk = nativeServices().pushSdk;
    if (this.sdk || Platform.OS !== 'android' || !sdk) return;
    const appKey = getEnvVar('JPUSH_APP_KEY');
    if (!appKey) return console.error(PREFIX, 'Initialization failed: JPUSH_APP_KEY not configured');
    const requestId = () => void this.readRegistrationId(sdk).then((id) => this.notifyRegistrationId(id));
    const onOpened = (event: Record<string, unknown>) => {
      if (event['type'] === 'notificationOpened') this.handleOpenedNotification(event);
    };
    try {
      sdk.start({
        appKey,
        channel: getEnvVar('JPUSH_CHANNEL', 'default'),
        production: isSwitchedOn('JPUSH_PRODUCTION'),
      });
      requestId();
      sdk.onConnection((event) => {
        if (event.connected) requestId();
        else console.error(PREFIX, 'Connection failed:', event);
      });
      sdk.onNotification(onOpened);
      sdk.onLocalNotification(onOpened);
      sdk.onTagAliasResult((result) => {
        if (result.code !== 0) console.error(PREFIX, 'Tag/alias operation failed:', result);
      });
      this.sdk = sdk;
      console.info(PREFIX, 'JPush initialized successfully');
    } catch (error) {
      console.error(PREFIX, 'Initialization error:', error);
    }
  }

  isReady(): boolean {
    return this.sdk !== null;
  }

  /** Also passes on the link of a notification that was opened earlier. */
  setNotificationOpenHandler(handler: OpenHandler | null): void {
    this.openHandler = handler;
    const link = this.pendingLink;
    if (!handler || !link) return;
    this.pendingLink = null;
    handler(link);
  }

  async consumeLaunchNotification(): Promise<void> {
    try {
      const event = await this.sdk?.getLaunchNotification?.();
      if (event && typeof event === 'object') this.handleOpenedNotification(event as Record<string, unknown>);
    } catch (error) {
      console.warn(PREFIX, 'Failed to read the launch notification:', error);
    }
  }

  notifyRegistrationId(id: string): void {
    const registrationId = id.trim();
    if (!registrationId) return;
    for (const finish of this.waitingForId.splice(0)) finish(registrationId);
  }

  /** The SDK reports an opened notification to two listeners; the second report is ignored. */
  handleOpenedNotification(event: Record<string, unknown>): void {
    const link = extractDeepLinkFromExtras(event);
    if (!link) return;
    const id = (event['messageID'] ?? event['msg_id'] ?? link) as string | number;
    const key = String(id);
    if (key === this.lastOpened) return;
    this.lastOpened = key;
    console.info(PREFIX, `notification opened deep_link=${link}`);
    if (this.openHandler) this.openHandler(link);
    else this.pendingLink = link;
  }

  getNextSequence(): number {
    this.sequence += 1;
    return this.sequence;
  }

  generateMessageID(): string {
    return String(Math.floor(Math.random() * 2_147_483_647));
  }

  addLocalNotificationSimple(title: string, content: string, extras: Extras = {}): void {
    this.addLocalNotification(this.generateMessageID(), title, content, extras);
  }

  addLocalNotification(messageID: string, title: string, content: string, extras: Extras = {}): void {
    this.callSdk('Failed to send local notification:', (sdk) =>
      sdk.addLocalNotification({ messageID, title, content, extras }),
    );
  }

  removeLocalNotification(messageID: string): void {
    this.callSdk('Failed to remove local notification:', (sdk) => sdk.removeLocalNotification(messageID));
  }

  async getRegistrationID(): Promise<string> {
    return this.sdk ? this.readRegistrationId(this.sdk) : '';
  }

  /** Resolves to an empty string after the timeout. */
  waitForRegistrationID(timeoutMs = 10_000): Promise<string> {
    if (!this.isReady()) return Promise.resolve('');
    const end = Date.now() + timeoutMs;
    return new Promise((resolve) => {
      const settle = (id: string) => {
        clearInterval(timer);
        this.waitingForId = this.waitingForId.filter((other) => other !== settle);
        resolve(id);
      };
      const ask = async () => {
        const id = await this.getRegistrationID();
        if (id) settle(id);
      };
      const timer = setInterval(() => {
        if (Date.now() >= end) settle('');
        else void ask();
      }, POLL_MS);
      this.waitingForId.push(settle);
      void ask();
    });
  }

  setTags(tags: readonly string[]): void {
    this.callSdk('Failed to set tags:', (sdk) => sdk.setTags({ sequence: this.getNextSequence(), tags }));
  }

  setAlias(alias: string): void {
    this.callSdk('Failed to set alias:', (sdk) => sdk.setAlias({ sequence: this.getNextSequence(), alias }));
  }

  deleteAlias(): void {
    this.callSdk('Failed to delete alias:', (sdk) => sdk.deleteAlias({ sequence: this.getNextSequence() }));
  }

  private async readRegistrationId(sdk: NativePushSdk): Promise<string> {
    try {
      return ((await sdk.getRegistrationID()) ?? '').trim();
    } catch (error) {
      console.error(PREFIX, 'Failed to get registration ID:', error);
      return '';
    }
  }

  private callSdk(errorText: string, action: (sdk: NativePushSdk) => void): void {
    if (!this.sdk) return;
    try {
      action(this.sdk);
    } catch (error) {
      console.error(PREFIX, errorText, error);
    }
  }
}

export const jpushService = new JPushService();
