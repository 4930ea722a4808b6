export const usePickMailImage = (): (() => Promise<string | null>) | undefined => undefined;
