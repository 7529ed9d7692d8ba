/*
 * Reduces a list of models to one entry per provider and finds the label of a single provider.
 * Both take a provider's default model first, so their labels agree.
 */
import type { LlmModelOption } from '@/lib/api/agents';

/** Whoever offers models; named after its default model. */
export type LlmProviderOption = Pick<LlmModelOption, 'provider' | 'display_name'>;

/**
 * The sort is stable: models that tie on the flag keep their given order.
 */
const defaultsFirst = (models: LlmModelOption[]) =>
  models.toSorted((one, other) => Number(other.is_default ?? false) - Number(one.is_default ?? false));

export function providersFromModels(models: LlmModelOption[]): LlmProviderOption[] {
  const first = new Map<string, LlmProviderOption>();
  for (const { provider, display_name } of defaultsFirst(models))
    if (!first.has(provider)) first.set(provider, { provider, display_name });
  return [...first.values()];
}

export function labelForProvider(models: LlmModelOption[], provider: string | null | undefined) {
  if (!provider) return '系统默认';
  // Case is ignored here, whereas the map above keeps "A" and "a" apart.
  const isIts = (model: LlmModelOption) => model.provider.toLowerCase() === provider.toLowerCase();
  return defaultsFirst(models).find(isIts)?.display_name ?? provider;
}
