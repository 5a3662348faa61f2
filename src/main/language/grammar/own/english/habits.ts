/*
 * Two tables of phrase patterns are turned into two rules, one mostly for prepositions and one for
 * set expressions. A row names the words around a slip, puts the slip itself in square brackets
 * and gives behind “>” what should stand there: “[in] holiday|holidays|vacation|foot > on”
 * replaces “in” and leaves the noun alone. The words outside the brackets keep right phrases out,
 * since “in” by itself is no mistake. HABITS couples both rules with the ids under which their
 * findings are reported.
 */
import type { Rule } from './line'
import { table } from './rows'

// What learners carry over from their own language: a preposition, a companion, a word too many or too few.

const prepositions = table('These words go together like this: “%”.', `
  [in] the first|second|third day .|,|we|i|he|she|it|they > on
  !. [in] the airport|station|concert|wedding with|.|and|because|when > at
  wait|waited|waiting|meet|met|arrive|arrived ANY? [in] the airport|station > at
  went|go|going [in|on] a concert|party|wedding|meeting > to
  was|am|are|were|is [on] a concert|party|wedding|meeting > at
  [in] holiday|holidays|vacation|foot > on
  [in] facebook|instagram|youtube|twitter|tiktok|whatsapp|netflix > on
  [in|at] the? tv|television|radio|internet .|and|but|,|i|we|because|when > on
  !THE|JJ close [of|from] THE|OBJECT|NNP > to
  thinking [in|to] VBG > of
  dream|dreamed|dreamt|dreams|dreaming [with] THE|OBJECT|NN* > of
  good|bad [in] . > at
  shout|shouts|shouted|shouting [with] me|him|her|us|them . > at
  SUBJECT|to|MODAL|n't|always|never|you [answer|answered|answers|answering to] the|a|my|your|his|her|all|this|these message|messages|question|questions|letter|letters|email|emails|phone > answer|answered|answers|answering
  SUBJECT|to|MODAL|n't|always|you|NNS|and [help|helped|helps|helping to] OBJECT|me|my|his|her|our|their|people .|very|a|with|in|mother|father|parents|family|friends|brother|sister|NNS > help|helped|helps|helping
  [attend|attended|attends|attending to] the|a|an|my? school|class|classes|university|college|course|courses|meeting|lecture|lectures|conference|lesson|lessons > attend|attended|attends|attending
  [join|joined to] the|a|our|this club|team|group|party|army|course > join|joined
  !VB* [in] next|last week|weekend|month|year|spring|summer|autumn|winter|monday|friday|saturday|sunday > +
  [in|on] every day|morning|evening|night|week|weekend|year|summer .|i|we|, > +
`)

/**
 * Where a bracket lists several words, their replacements stand in the same order:
 * “hundred|thousand|million” is answered by “a hundred|a thousand|a million”, so “about thousand
 * people” gets “a thousand”. A word added to one list needs its partner at the same place in the
 * other.
 */
const words = table('The expression is “%”.', `
  !them|us|you all|everything [what] SUBJECT|you > that
  [how] it|he|she|they|this|that look|looks|looked like > what
  there [have] many|a|some|two|three|lots|NNS > are
  there [has] many|a|some|two|three|lots|no|an > is
  !of the most [important|interesting|difficult] is|was that|to|the > important thing
  [almost] people|students|customers|teachers|children|women|men|families|countries|companies|shops > almost all
  one|two|three and [half] hour|hours|year|years|kilo|month|months > a half
  about|over|almost|nearly|than|for|cost|costs [hundred|thousand|million] NNS|people|. > a hundred|a thousand|a million
  BE very [much] important|useful|happy|interesting|beautiful|good|difficult|big|nice > +
  VB*|IN [same] NN* > the same
  VB*|IN|NN* [whole] day|week|night|year|world|life|family > the whole
  [once|one|two|three time|times in] the|a|per day|week|month|year > once
  VB*|NN*|RB [everyday] .|after|at|in|and|for|i|we|but|because|to|with|from > every day
  SUBJECT [very] like|love|want|need|enjoy|likes|loves > really
  [most of] NNS > most
  !make|made|makes|making|making [the most of] it|them|people|us > most of
  START in the morning|afternoon|evening|summer|winter|night [is|was] very|so|too|really JJ > it is|it was
  because|although [is|was] > it is|it was
`)

/**
 * The ids decide what folk.ts does with a finding: ENGLISH_COMPANIONS is listed there as a
 * learner's slip and is dropped wherever a dialect speaker tells the chapter, while
 * ENGLISH_EXPRESSIONS is treated as any other point of grammar.
 */
export const HABITS: [string, Rule][] = [['ENGLISH_COMPANIONS', prepositions], ['ENGLISH_EXPRESSIONS', words]]
