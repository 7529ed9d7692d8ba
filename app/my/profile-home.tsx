import { Redirect } from 'expo-router';
import { LANDING } from '@/lib/navigation';
import { usePerson } from '@/lib/person';

/** The learner's own page is the one that others see of them. */
export default function ProfileHomeScreen() {
  const person = usePerson();
  if (person === undefined) return null;
  if (!person) return <Redirect href={LANDING} />;
  return <Redirect href={{ pathname: '/user/[userId]', params: { userId: String(person.id) } }} />;
}
