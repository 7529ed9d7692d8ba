/*
 * Draws two cards about an assistant: the tools it has, split into enabled and not, and its
 * enabled plugins. Both share one frame with a title and a count. Once there is something to list,
 * the list is shown; until then the load decides between waiting, failure and a hint that there is
 * nothing.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, Loaded, ThemedText } from '@/components/ui';
import type { AgentPluginRow, JoinedAgent, ToolCatalogEntry } from '@/lib/api/agents';
import { buildToolsFromConfig } from '@/lib/chat/tools';
import type { Load } from '@/lib/load';
import { TagList } from './TagList';

type ToolsProps = {
  joined: Load<JoinedAgent[]>;
  /** The assistant, where it is one of the learner's. */
  join?: JoinedAgent;
  catalog: Load<ToolCatalogEntry[]>;
};

/** What an assistant can use, and what it can't. */
export function Tools({ joined, join, catalog }: ToolsProps) {
  // The learner's own settings win over the assistant's, key by key and not merged deeper: strict
  // true there and false here gives false. Spreading undefined adds nothing, so either may be
  // missing.
  const config = { ...join?.agent.tools_config, ...join?.personal_config?.tools_config };
  // Strict unless it is explicitly false; a missing setting counts as strict.
  const tools = join ? buildToolsFromConfig(catalog.data ?? [], config, config.strict !== false) : [];
  const namesOf = (enabled: boolean) =>
    tools.filter((tool) => tool.enabled === enabled).map(({ label }) => label);
  // Once either load has failed the count is blank, so the heading doesn't go on claiming to load.
  const whileUnknown = catalog.error || joined.error ? '' : '加载中...';
  // The count reads enabled/all, as in '3/5', and needs both loads. With no tools, the body
  // follows the assistants first and the catalog after them, so the hint appears only when both
  // have answered.
  return (
    <Part
      title="可用工具"
      count={catalog.data && joined.data ? `${namesOf(true).length}/${tools.length}` : whileUnknown}
    >
      {tools.length ? (
        <>
          <ThemedText type="hint">工具配置暂不支持自定义，由助手内置策略决定。</ThemedText>
          <TagList
            groups={[
              { title: '已启用', tags: namesOf(true) },
              { title: '未启用', tags: namesOf(false), faded: true },
            ]}
          />
        </>
      ) : (
        <Loaded<unknown> load={joined.data ? catalog : joined}>
          {() => <ThemedText type="hint">当前助手暂无可用工具</ThemedText>}
        </Loaded>
      )}
    </Part>
  );
}

/**
 * The load only serves to show waiting or failure; the rows themselves come in separately.
 */
type PluginsProps = { load: Load<unknown>; plugins?: AgentPluginRow[] };

export function Plugins({ load, plugins = [] }: PluginsProps) {
  // Plugins that are switched off are left out altogether. One without a name is shown by its
  // number.
  const tags = plugins
    .filter(({ is_enabled }) => is_enabled)
    .map(({ plugin, plugin_id }) => plugin?.name || `插件 #${plugin_id}`);
  // A count of 0 becomes blank, as the hint below already says it.
  return (
    <Part title="可用插件" count={tags.length || ''}>
      {tags.length ? (
        <TagList groups={[{ tags }]} />
      ) : (
        <Loaded load={load} waiting={<ThemedText type="hint">加载中...</ThemedText>}>
          {() => <ThemedText type="hint">当前 Agent 暂无可用插件</ThemedText>}
        </Loaded>
      )}
    </Part>
  );
}

type PartProps = { title: string; count: string | number; children: ReactNode };

/**
 * The shared frame: the title takes the free width and so pushes the count to the right edge.
 */
const Part = ({ title, count, children }: PartProps) => (
  <Card style={styles.card}>
    <View style={styles.head}>
      <ThemedText type="heading" style={styles.title}>
        {title}
      </ThemedText>
      <ThemedText type="hint">{count}</ThemedText>
    </View>
    {children}
  </Card>
);

const styles = StyleSheet.create({
  card: { gap: 8, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1 },
});
