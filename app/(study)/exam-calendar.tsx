import { Redirect } from 'expo-router';

export default function ExamCalendarRedirect() {
  return <Redirect href={{ pathname: '/calendar', params: { mode: 'exam' } }} />;
}
