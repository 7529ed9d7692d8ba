import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Action } from '@/lib/generation/actions';
import type { GenerateOptions } from '@/lib/generation/options';
import { useUnsaved } from '@/lib/use-unsaved';
import { ActionTile } from './ActionTile';
import { GenerateSheet, type SheetSource } from './GenerateSheet';

type Props<Kind> = {
  /** As they stand, row by row. */
  rows: Action<Kind>[][];
  source: SheetSource;
  /** Tells why nothing can be made yet, and answers false. */
  isReady?: () => boolean;
  /** Answers the task's id, or nothing where none has begun. */
  begin: (action: Action<Kind>, options: GenerateOptions) => Promise<string | null | undefined>;
};

/** What can be made of something. Each button asks for the options first, and one begins at a time. */
export function ActionButtons<Kind>({ rows, source, isReady = () => true, begin }: Props<Kind>) {
  const [chosen, choose] = useState<Action<Kind> | null>(null);
  const [starting, setStarting] = useState<Action<Kind> | null>(null);
  const { changed: refused, keep: keepRefused } = useUnsaved<GenerateOptions>('refused');

  async function start(action: Action<Kind>, options: GenerateOptions) {
    setStarting(action);
    keepRefused((await begin(action, options)) ? null : options);
    setStarting(null);
  }

  return (
    <View style={styles.rows}>
      {rows.map((row) => (
        <View key={row[0]?.key} style={styles.row}>
          {row.map((action) => (
            <ActionTile
              key={action.key}
              look={action.look}
              busy={starting === action}
              disabled={starting !== null}
              onPress={() => isReady() && choose(action)}
            />
          ))}
        </View>
      ))}
      <GenerateSheet
        visible={chosen !== null}
        actionKey={chosen?.key ?? ''}
        actionLabel={chosen?.look.label ?? ''}
        {...source}
        given={refused && refused.actionKey === chosen?.key ? refused : undefined}
        onClose={() => choose(null)}
        onConfirm={(options) => chosen && start(chosen, options)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { gap: 10 },
  row: { flexDirection: 'row', gap: 10 },
});
