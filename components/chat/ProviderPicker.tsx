import { ScrollView, StyleSheet } from 'react-native';
import { Button, CenterCard, ListRow, Loaded } from '@/components/ui';
import type { LlmModelOption } from '@/lib/api/agents';
import { providersFromModels } from '@/lib/chat/models';
import type { Load } from '@/lib/load';

type Props = {
  visible: boolean;
  onClose: () => void;
  title: string;
  models: Load<LlmModelOption[]>;
  /** What no provider of one's own means. */
  none: { title: string; hint: string };
  closeTitle: string;
  busy?: boolean;
  onChoose: (provider: string) => void;
};

/** Chooses whose model answers. */
export function ProviderPicker({ visible, onClose, title, models, none, closeTitle, busy, onChoose }: Props) {
  return (
    <CenterCard visible={visible} onClose={onClose} title={title}>
      <ScrollView style={styles.rows}>
        <ListRow title={none.title} subtitle={none.hint} disabled={busy} onPress={() => onChoose('')} />
        <Loaded load={models}>
          {(all) =>
            providersFromModels(all).map(({ provider, display_name }) => (
              <ListRow
                key={provider}
                divided
                title={display_name}
                subtitle={provider === display_name ? undefined : provider}
                disabled={busy}
                onPress={() => onChoose(provider)}
              />
            ))
          }
        </Loaded>
      </ScrollView>
      <Button kind="soft" title={closeTitle} disabled={busy} onPress={onClose} />
    </CenterCard>
  );
}

const styles = StyleSheet.create({ rows: { maxHeight: 360, flexGrow: 0, marginHorizontal: -16 } });
