import type { AiCreateQuickConfig } from '@/lib/api/library';

/** The tabs that the server doesn't serve yet, each with what it says of that, if anything. */
export const comingSoonIn = (config: AiCreateQuickConfig | undefined) =>
  new Map(
    Object.entries(config?.tab_coming_soon ?? {})
      .filter(([, tab]) => tab?.coming_soon === true)
      .map(([key, { message }]) => [key.trim(), message?.trim()]),
  );
