/*
 * Shows the row of pills that switches a mindmap between its modes and covers or uncovers its
 * leaves. The mode belongs to the caller: a press only reports the wanted one through `onChange`,
 * and the row follows once the new `mode` comes in. The one thing kept here is whether the leaves
 * were last covered from this row. While the map is being edited, the pills for dictation and
 * covering are gone.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Settled, Tap } from '@/components/ui';
import type { Mindmap } from '@/lib/mindmap/use-mindmap';
import { usePalette } from '@/lib/theme/use-theme';

/** To learn a map by heart, tap by tap or in writing, or to change it. */
export type Mode = 'recite' | 'dictate' | 'edit';

type Props = { map: Mindmap; mode: Mode; canEdit: boolean; onChange: (mode: Mode) => void };

export function ModeRow({ map, mode, canEdit, onChange }: Props) {
  const { cardBackground, border } = usePalette();
  const [isCovered, setCovered] = useState(false);
  const isEditing = mode === 'edit';
  const isDictating = mode === 'dictate';

  // The covering pill is unmounted during editing but its state lives in the row, so it is reset
  // here; afterwards the pill offers 全部模糊 again.
  function edit() {
    onChange('edit');
    setCovered(false);
  }
  // Acts on the map first and then flips the flag: from `false` it blurs every leaf and the title
  // turns to 全部显示, and the next press clears the blur.
  function cover() {
    if (isCovered) map.clearAllBlur();
    else map.blurAllLeaves();
    setCovered(!isCovered);
  }
  return (
    <Settled
      // They move when some of them go.
      shows={isEditing}
      style={[styles.row, { backgroundColor: cardBackground, borderColor: border }]}
    >
      <ModePill
        title="背诵"
        label="背诵模式"
        isOn={!isEditing}
        onPress={() => isEditing && onChange('recite')}
      />
      {canEdit ? <ModePill title="编辑" label="编辑模式" isOn={isEditing} onPress={edit} /> : null}
      {isEditing ? null : (
        <>
          <ModePill
            title="听写"
            label={isDictating ? '关闭听写' : '开启听写'}
            isOn={isDictating}
            onPress={() => onChange(isDictating ? 'recite' : 'dictate')}
          />
          <ModePill title={isCovered ? '全部显示' : '全部模糊'} isOn onPress={cover} />
        </>
      )}
    </Settled>
  );
}

type PillProps = { title: string; label?: string; isOn: boolean; onPress: () => void };

/**
 * Without a `label` the title is used for both. The two-digit endings are alpha in hex, so
 * `primary` has to be a six-digit hex colour: `1a` is 26 of 255, about 10%, and `99` is 60%.
 */
function ModePill({ title, label = title, isOn, onPress }: PillProps) {
  const { primary, accentText, mutedIcon } = usePalette();
  return (
    <Tap
      label={label}
      chosen={isOn}
      onPress={onPress}
      style={[styles.pill, isOn && { backgroundColor: `${primary}1a`, borderColor: `${primary}99` }]}
    >
      <Text style={[styles.title, { color: isOn ? accentText : mutedIcon }]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 10,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  pill: {
    minHeight: 34,
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: 17,
    paddingHorizontal: 14,
  },
  title: { fontSize: 14, fontWeight: '600' },
});
