/*
 * Shows a row of chips for narrowing a channel's episodes and a bottom sheet for picking the
 * values of one dimension. Two loads feed it: the counted options and the schema that names the
 * dimensions. The chosen values belong to the parent. A pick in the sheet goes through set and
 * choose, which hands the new values to the parent and, for a signed-in person, queues them to be
 * saved.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BottomSheet, Button, Chip, ChipRow, ThemedText } from '@/components/ui';
import {
  type ChannelFilterDimension,
  type ChannelFilterOption,
  type ChannelFilterValues,
  channelsApi,
} from '@/lib/api/channels';
import { useLoad } from '@/lib/load';
import { usePerson } from '@/lib/person';

/** What a channel's episodes can be narrowed by. */
export function useChannelFilters(channel_id: number) {
  // Asks for up to 100 values per dimension. The counts come from here, the labels and the order
  // of dimensions from the schema below.
  const counted = useLoad(channelsApi.getFilterOptions, { channel_id, limit_per_dim: 100 });
  return { counted, schema: useLoad(channelsApi.getFilterSchema, { channel_id }) };
}

type Props = {
  channelId: number;
  filters: ReturnType<typeof useChannelFilters>;
  chosen: ChannelFilterValues;
  onChange: (chosen: ChannelFilterValues) => void;
};

/**
 * Brings every shape of a choice to one list: undefined gives [], 'a' gives ['a'], and ['a', '']
 * gives ['a'], since empty strings are dropped.
 */
const valuesIn = (chosen: string | string[] | undefined) => [chosen ?? []].flat().filter(Boolean);
/**
 * Tags take several values even where the schema doesn't say so; other dimensions only with an
 * explicit true.
 */
const isMultiple = ({ type, multiple }: ChannelFilterDimension) => type === 'tag' || multiple === true;

/** Narrows a channel's episodes. It takes no room where there is nothing to choose, or no answer. */
export function ChannelFilterBar({ channelId, filters: { counted, schema }, chosen, onChange }: Props) {
  const isGuest = !usePerson();
  // The key of the dimension whose sheet is open; the empty string means that none is.
  const [open, setOpen] = useState('');
  // Stays empty until both loads have data, so no chip appears that would open a sheet still
  // waiting for its options.
  const dimensions = counted.data ? (schema.data?.dimensions ?? []) : [];
  // Looked up anew on each render: if the key is no longer in the schema, this is undefined and
  // the sheet closes by itself.
  const dimension = dimensions.find(({ key }) => key === open);

  // Every change ends here, the clearing chip's too. The parent hears of it first and doesn't wait
  // for the save.
  function choose(next: ChannelFilterValues) {
    // Compares as text, so picking the value already chosen neither reloads nor saves. Order
    // counts: ['a', 'b'] and ['b', 'a'] are different.
    if (JSON.stringify(next) === JSON.stringify(chosen)) return;
    onChange(next);
    if (!isGuest) saveInTurn(channelId, next);
  }
  // Takes a string or a list, as both have a length. Nothing chosen removes the key instead of
  // leaving an empty value: with { year: '2024' }, set('year', '') gives {}.
  function set(key: string, values: string | string[]) {
    const next = { ...chosen, [key]: values };
    if (!values.length) delete next[key];
    choose(next);
  }
  // Looks at every chosen key, also one that has no chip here, so that it can still be cleared.
  const hasChosen = Object.values(chosen).some((values) => valuesIn(values).length);
  if (!dimensions.length) return null;
  return (
    <>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
        {dimensions.map(({ key, label }) => {
          const values = valuesIn(chosen[key]);
          return (
            <Chip
              key={key}
              role="button"
              label={values.length ? `${label}: ${values.join('/')}` : label}
              picked={values.length > 0}
              onPress={() => setOpen(key)}
            />
          );
        })}
        {hasChosen ? <Chip role="button" label="清空" picked={false} onPress={() => choose({})} /> : null}
      </ScrollView>
      <BottomSheet visible={Boolean(dimension)} title={dimension?.label} onClose={() => setOpen('')}>
        {dimension ? (
          <DimensionPicker
            dimension={dimension}
            options={counted.data?.options[dimension.key]}
            chosen={valuesIn(chosen[dimension.key])}
            onToggle={(values) => set(dimension.key, values)}
            onPick={(value) => {
              // A single choice closes the sheet at once, and so does clearing it, which arrives
              // here as an empty string. Toggling in a multiple one leaves it open for more.
              set(dimension.key, value);
              setOpen('');
            }}
          />
        ) : null}
      </BottomSheet>
    </>
  );
}

/**
 * The tail of the queue. It lives in the module, not in the component, so the order holds across
 * all bars and after one has been unmounted.
 */
let saving: Promise<unknown> = Promise.resolve();
/** One after the other, so that what was chosen last is what stays. A failure changes nothing here. */
function saveInTurn(channel_id: number, filter_values: ChannelFilterValues) {
  // The catch is part of the chain that is kept. Without it one failed save would leave a rejected
  // promise, and every later save would be skipped.
  saving = saving.then(() => channelsApi.saveFilterValues({ channel_id, filter_values })).catch(() => {});
}

type PickerProps = {
  dimension: ChannelFilterDimension;
  options?: ChannelFilterOption[];
  chosen: string[];
  onToggle: (values: string[]) => void;
  onPick: (value: string) => void;
};

/**
 * Lists the values of one dimension. A multiple one reports the whole new list through onToggle, a
 * single one reports just the value through onPick.
 */
function DimensionPicker({ dimension, options = [], chosen, onToggle, onPick }: PickerProps) {
  const isMany = isMultiple(dimension);
  // The schema's own options stand in where none were counted. Their count of 0 keeps a number off
  // the label.
  const own = dimension.options?.map(({ value, label }) => ({ value, label, item_count: 0 })) ?? [];
  // A value counted 12 times reads 'label · 12'; one with no count or 0 shows the label alone.
  const shown = (options.length ? options : own).map(({ value, label, item_count = 0 }) => ({
    value,
    label: item_count > 0 ? `${label} · ${item_count}` : label,
  }));
  // Builds a new list and leaves the old one as it was: from ['a', 'b'], 'a' gives ['b'] and 'c'
  // gives ['a', 'b', 'c'].
  const toggle = (value: string) =>
    onToggle(chosen.includes(value) ? chosen.filter((one) => one !== value) : [...chosen, value]);
  return (
    <ScrollView style={styles.options} contentContainerStyle={styles.inside}>
      {shown.length ? (
        <ChipRow
          wrap
          options={shown}
          value={isMany ? chosen : (chosen[0] ?? '')}
          onChange={isMany ? toggle : onPick}
        />
      ) : (
        <ThemedText type="hint">暂无可选项（条目尚未打标 / 数据不足）</ThemedText>
      )}
      {!isMany && chosen.length ? (
        <View style={styles.clear}>
          <Button small kind="soft" title="清除" onPress={() => onPick('')} />
        </View>
      ) : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { gap: 8, paddingHorizontal: 16, paddingVertical: 6 },
  options: { maxHeight: 360 },
  inside: { gap: 16, paddingHorizontal: 20, paddingVertical: 12 },
  clear: { alignItems: 'flex-start' },
});
