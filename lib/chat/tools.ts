import type { ToolCatalogEntry, ToolsConfig } from '@/lib/api/agents';

/** One of an assistant's tools, as its settings show it. */
export type AgentToolRow = { key: string; label: string; group: string; enabled: boolean };

/** A strict assistant has only the tools that are turned on; any other has all that aren't turned off. */
export const buildToolsFromConfig = (
  catalog: ToolCatalogEntry[],
  config: ToolsConfig,
  strict: boolean,
): AgentToolRow[] =>
  catalog.map(({ key, label, group = '', default_enabled = true }) => ({
    key,
    label: label || key,
    group,
    enabled: strict ? config[key] === true : Boolean(config[key] ?? default_enabled),
  }));
