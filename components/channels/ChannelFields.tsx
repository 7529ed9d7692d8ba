/*
 * Holds the form parts that describe a channel: its texts, its cover and its two visibility
 * switches. Nothing is stored here. The current values come in through the form, and each edit
 * goes back through onChange as an object with just the field that changed.
 */
import { Image, StyleSheet, View } from 'react-native';
import { TextField, ThemedText, Toggle } from '@/components/ui';
import type { FormProps } from './use-channel-form';

/**
 * Placeholders and the topic's label are left to the caller. Only the cover hint and the topic
 * label are required; the other fields can go without a placeholder.
 */
type Hints = { title?: string; description?: string; cover: string; topic?: string; topicLabel: string };

/** What every channel has, whether it is new or changed. */
export function ChannelFields({ form, onChange, hints }: FormProps & { hints: Hints }) {
  // The cover is previewed only once its trimmed text starts with "http", so a half-typed "ht"
  // loads no image. Trimming serves the preview alone: the form keeps the text just as it was
  // typed.
  const { title, description, cover, topic } = form;
  return (
    <>
      <TextField
        label="标题"
        placeholder={hints.title}
        most={80}
        value={title}
        onChangeText={(title) => onChange({ title })}
      />
      <TextField
        multiline
        label="简介"
        placeholder={hints.description}
        most={1000}
        value={description}
        onChangeText={(description) => onChange({ description })}
      />
      <TextField
        label="封面图片（可选）"
        placeholder={hints.cover}
        inputMode="url"
        autoCapitalize="none"
        most={2000}
        value={cover}
        onChangeText={(cover) => onChange({ cover })}
      />
      {cover.trim().startsWith('http') ? (
        <Image source={{ uri: cover.trim() }} resizeMode="cover" style={styles.cover} />
      ) : null}
      <TextField
        multiline
        label={hints.topicLabel}
        placeholder={hints.topic}
        most={1000}
        value={topic}
        onChangeText={(topic) => onChange({ topic })}
      />
    </>
  );
}

export const ChannelSwitches = ({ form, onChange }: FormProps) => (
  <View>
    <SwitchRow
      label="公开频道（他人可订阅）"
      value={form.isPublic}
      onChange={(isPublic) => onChange({ isPublic })}
    />
    <SwitchRow
      label="允许出现在发现页"
      value={form.isDiscoverable}
      onChange={(isDiscoverable) => onChange({ isDiscoverable })}
    />
  </View>
);

/**
 * The label is used twice: drawn as text beside the switch, and passed on to Toggle with the other
 * props.
 */
const SwitchRow = (props: React.ComponentProps<typeof Toggle>) => (
  <View style={styles.switch}>
    <ThemedText style={styles.switchLabel}>{props.label}</ThemedText>
    <Toggle {...props} />
  </View>
);

const styles = StyleSheet.create({
  cover: { width: '100%', aspectRatio: 16 / 9, borderRadius: 12 },
  switch: { minHeight: 46, flexDirection: 'row', alignItems: 'center', gap: 12 },
  switchLabel: { flex: 1, fontSize: 15 },
});
