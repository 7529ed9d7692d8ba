import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { TextField } from '@/components/ui';
import type { Slide } from '@/lib/api/library';
import { LISTS } from '@/lib/slides/deck';
import { itemsIn } from '@/lib/slides/edit';
import { LONGEST_SLIDE_TEXT } from '@/lib/slides/limits';

type Field = 'title' | 'subtitle' | 'quote' | 'cite' | 'bullets' | 'left' | 'right';
/** Each with its label, in the order in which a layout shows them. */
const FIELDS: Record<Slide['layout'], [Field, label: string][]> = {
  cover: [
    ['title', '标题'],
    ['subtitle', '副标题'],
  ],
  bullets: [
    ['title', '标题'],
    ['bullets', '要点（每行一条，最多 5/6 条）'],
  ],
  'two-column': [
    ['title', '标题'],
    ['left', '左栏（每行一条）'],
    ['right', '右栏（每行一条）'],
  ],
  quote: [
    ['quote', '引用正文'],
    ['cite', '出处'],
  ],
  summary: [
    ['title', '标题'],
    ['bullets', '要点（每行一条，最多 5/6 条）'],
  ],
  custom: [],
};

type Props = { slide: Slide; onChange: (slide: Slide) => void };

/** What can be written on a slide, and about it. */
export function SlideFields({ slide, onChange }: Props) {
  const { accent, ...uncoloured } = slide;
  return (
    <>
      <TextField
        label="强调色（可选 #RRGGBB）"
        placeholder="#2563EB"
        autoCapitalize="characters"
        autoCorrect={false}
        most={20}
        value={accent ?? ''}
        onChangeText={(accent) => onChange(accent ? { ...slide, accent } : uncoloured)}
      />
      <TextField
        label="备注（演讲者）"
        multiline
        most={LONGEST_SLIDE_TEXT}
        value={slide.notes ?? ''}
        onChangeText={(notes) => onChange({ ...slide, notes })}
      />
      {(FIELDS[slide.layout] ?? []).map(([field, label]) => {
        const change = (value: string | string[]) => onChange({ ...slide, [field]: value });
        const value = slide[field] ?? '';
        return LISTS.includes(field) ? (
          <ListField key={field} label={label} items={[value].flat()} onChange={change} />
        ) : (
          <TextField
            key={field}
            label={label}
            multiline={field === 'quote'}
            most={LONGEST_SLIDE_TEXT}
            value={String(value)}
            onChangeText={change}
          />
        );
      })}
    </>
  );
}

type ListProps = { label: string; items: string[]; onChange: (items: string[]) => void };

/** Shows what is typed, also the line that is just begun, as long as that says the same as the items kept. */
function ListField({ label, items, onChange }: ListProps) {
  const [typed, setTyped] = useState(items.join('\n'));
  return (
    <TextField
      label={label}
      multiline
      most={LONGEST_SLIDE_TEXT}
      style={styles.list}
      value={itemsIn(typed).join() === items.join() ? typed : items.join('\n')}
      onChangeText={(text) => {
        setTyped(text);
        onChange(itemsIn(text));
      }}
    />
  );
}

const styles = StyleSheet.create({ list: { minHeight: 168 } });
