import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button, ChipRow, Tap, TextField, ThemedText } from '@/components/ui';
import { type ChatCard, textIn } from '@/lib/chat/cards';
import { getZodiac } from '@/lib/chat/zodiac';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';

const HOURS = [
  '子时',
  '丑时',
  '寅时',
  '卯时',
  '辰时',
  '巳时',
  '午时',
  '未时',
  '申时',
  '酉时',
  '戌时',
  '亥时',
];
const GENDERS = {
  male: { sign: '♂', name: '男', color: '#2196f3', fill: '#e3f2fd' },
  female: { sign: '♀', name: '女', color: '#e91e63', fill: '#fce4ec' },
};
type Gender = keyof typeof GENDERS;

type Birth = {
  birth_date: string;
  birth_time: string;
  gender: Gender;
  nickname?: string;
  location?: string;
};
type Props = { card: ChatCard; onSubmit?: (birth: Birth) => void };

/** Asks when and where somebody was born. */
export function DateInputCard({ card, onSubmit }: Props) {
  const { cardBackground, border, primary, text } = usePalette();
  const [form, setForm] = useState({ nickname: '', date: '', hour: '', city: '' });
  const [gender, setGender] = useState<Gender | null>(null);
  const [isSubmitted, setSubmitted] = useState(Boolean(card.confirmed));
  const { nickname, date, hour, city } = form;
  const put = (changed: Partial<typeof form>) => setForm({ ...form, ...changed });
  const zodiac = getZodiac(date);

  function submit() {
    if (!date) return alert('提示', '请输入出生日期（格式：1990-05-20）');
    if (!hour) return alert('提示', '请选择出生时辰');
    if (!gender) return alert('提示', '请选择性别');
    setSubmitted(true);
    onSubmit?.({
      birth_date: date,
      birth_time: hour,
      gender,
      nickname: nickname.trim() || undefined,
      location: city.trim() || undefined,
    });
  }

  const frame = [styles.card, { backgroundColor: cardBackground, borderColor: `${primary}30` }];
  if (isSubmitted)
    return (
      <View style={frame}>
        <View style={[styles.head, { backgroundColor: `${primary}10` }]}>
          <ThemedText type="heading">
            {zodiac?.icon ?? '✨'} {zodiac?.name ?? '生辰信息'}
          </ThemedText>
          <Text style={styles.done}>已收集完成，AI 正在分析...</Text>
        </View>
        <View style={styles.body}>
          <ThemedText>生日 {date}</ThemedText>
          <ThemedText>时辰 {hour || '未选'}</ThemedText>
          <ThemedText>性别 {gender ? GENDERS[gender].name : ''}</ThemedText>
        </View>
      </View>
    );
  return (
    <View style={frame}>
      <View style={[styles.head, { backgroundColor: `${primary}10` }]}>
        <ThemedText type="heading">✨ {textIn(card, 'title') || '请输入您的生辰信息'}</ThemedText>
        <ThemedText type="hint">{textIn(card, 'subtitle') || 'AI 将为您解析命盘与运势'}</ThemedText>
      </View>
      <View style={styles.body}>
        <TextField
          label="昵称 (选填)"
          placeholder="输入你的昵称"
          most={20}
          value={nickname}
          onChangeText={(nickname) => put({ nickname })}
        />
        <View style={styles.row}>
          <View style={styles.fill}>
            <TextField
              label="出生日期"
              placeholder="1990-05-20"
              keyboardType="numbers-and-punctuation"
              most={10}
              value={date}
              onChangeText={(date) => put({ date })}
            />
          </View>
          {zodiac ? (
            <ThemedText style={[styles.zodiac, { backgroundColor: `${primary}15` }]}>
              {zodiac.icon} {zodiac.name}
            </ThemedText>
          ) : null}
        </View>
        <ThemedText type="label">出生时辰</ThemedText>
        <ChipRow
          filled
          options={HOURS.map((value) => ({ value, label: value }))}
          value={hour}
          onChange={(hour) => put({ hour })}
        />
        <ThemedText type="label">性别</ThemedText>
        <View role="radiogroup" style={styles.row}>
          {(Object.keys(GENDERS) as Gender[]).map((key) => {
            const { sign, name, color, fill } = GENDERS[key];
            const isPicked = key === gender;
            return (
              <Tap
                key={key}
                role="radio"
                label={name}
                aria-checked={isPicked}
                onPress={() => setGender(key)}
                style={[
                  styles.gender,
                  { borderColor: border },
                  isPicked && { borderColor: color, backgroundColor: fill },
                ]}
              >
                <Text style={{ color: isPicked ? color : text }}>
                  {sign} {name}
                </Text>
              </Tap>
            );
          })}
        </View>
        <TextField
          label="所在城市 (选填)"
          placeholder="例如：北京"
          most={30}
          value={city}
          onChangeText={(city) => put({ city })}
        />
        <Button title="开始解读 →" onPress={submit} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden', borderWidth: 1, borderRadius: 14 },
  head: { gap: 4, padding: 14 },
  done: { fontSize: 13, color: '#4caf50' },
  body: { gap: 10, padding: 14 },
  zodiac: { overflow: 'hidden', borderRadius: 10, paddingHorizontal: 10, fontSize: 13, lineHeight: 44 },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 10 },
  fill: { flex: 1 },
  gender: {
    flex: 1,
    minHeight: 40,
    borderWidth: 1,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
