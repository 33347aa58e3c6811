import { isRecord } from '../core/utils';
import { formatStart, formatTime } from '../core/dates';
import { RD2WGS84 } from './RD2WGS84';

type Place = {
  XYCoordinaten?: { XCoordinaat?: unknown; YCoordinaat?: unknown };
  XCoordinaat?: unknown;
  YCoordinaat?: unknown;
  Locatie1?: { Naam?: string };
  Locatie2?: { Naam?: string };
} & { [name in 'NaamLocatie1' | 'NaamLocatie2' | 'Huisnummer' | 'Postcode' | 'Plaatsnaam' | 'Gemeentenaam']?: string };

type Caller = { Anoniem?: string; Naam?: string; Plaatsnaam?: string; Telefoonnummer?: string };
type LogLine = { DTG?: number | string; Inhoud?: string };

/** An incident of the national dispatch system, which names its fields in Dutch. Everything but the number may be missing. */
export type GmsIncident = {
  IncidentNummer?: string;
  Meldkamer?: string;
  IncidentLocatie?: Place;
  PolDisciplineGegevens?: {
    Prioriteit?: string;
    StartDTG?: string | number;
    MeldingClassificaties?: Record<string, string>;
    Status?: string;
  };
  Melders?: Caller[] | Caller | { Melder?: Caller[] | Caller };
  Kladblokregels?: LogLine[] | LogLine | { Kladblokregel?: LogLine[] | LogLine };
};

/** Latitude and longitude, if the incident has a place that can be used. */
export const placeOf = ({ IncidentLocatie: place }: GmsIncident) => {
  const { XCoordinaat, YCoordinaat } = place?.XYCoordinaten ?? place ?? {};
  return RD2WGS84(XCoordinaat, YCoordinaat);
};

/** The system writes a list of one as the entry alone, and puts some lists into a record of their own. */
const listOf = <T extends object>(given: unknown, name: string): T[] => {
  const list = given && typeof given === 'object' && name in given ? (given as Record<string, unknown>)[name] : given;
  return [list].flat().filter(isRecord) as T[];
};

/** An empty element comes as a record without anything. */
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '');

/** Milliseconds, as a number or a text, or the text of a date. */
const timeOf = (value: unknown) => new Date(Number(value) || textOf(value));

const address = ({ NaamLocatie1, NaamLocatie2, Locatie1, Locatie2, ...place }: Place) => {
  const name = [NaamLocatie1, NaamLocatie2, Locatie1?.Naam, Locatie2?.Naam].map(textOf).find(Boolean) ?? '';
  const parts = [place.Huisnummer, place.Postcode, place.Plaatsnaam, place.Gemeentenaam].map(textOf).filter(Boolean);
  return [name, ...parts].join(' ');
};

type Row = { label: string; value: string };

/** Whoever reads them knows the system's own words, so they are not translated. */
const FACTS: [label: string, value: (incident: GmsIncident) => unknown][] = [
  ['Incidentnummer', ({ IncidentNummer: number, Meldkamer: room }) => number && `${number} (${room ?? ''} ${number})`],
  ['Prioriteit', ({ PolDisciplineGegevens: police }) => police?.Prioriteit],
  ['Tijstip', ({ PolDisciplineGegevens: police }) => formatStart(timeOf(police?.StartDTG))],
  [
    'Classificatie',
    ({ PolDisciplineGegevens: police }) =>
      Object.values(police?.MeldingClassificaties ?? {})
        .map(textOf)
        .filter(Boolean)
        .join(' - '),
  ],
  ['Status', ({ PolDisciplineGegevens: police }) => police?.Status],
];

export const factsOf = (incident: GmsIncident): Row[] => {
  const facts = FACTS.map(([label, value]) => ({ label: `${label}:`, value: textOf(value(incident)) })).filter(({ value }) => value);
  return incident.IncidentLocatie ? [...facts, { label: 'Locatie:', value: address(incident.IncidentLocatie) }] : facts;
};

const CALLER = { Naam: 'Naam melder', Plaatsnaam: 'Plaatsnaam melder', Telefoonnummer: 'Tel.nr melder' } as const;

/** Who wants to stay unknown does. */
export const callersOf = ({ Melders }: GmsIncident): Row[] =>
  listOf<Caller>(Melders, 'Melder').flatMap((caller, index) => {
    const number = index + 1;
    if (String(caller.Anoniem).toLowerCase() !== 'normaal') return [{ label: `Melder ${number}`, value: 'Anoniem' }];
    const fields = Object.entries(CALLER) as [keyof typeof CALLER, string][];
    return fields.map(([field, label]) => ({ label: `${label} ${number}`, value: textOf(caller[field]) })).filter(({ value }) => value);
  });

/** The notes of the control room in their order, each with its time. */
export const logOf = ({ Kladblokregels }: GmsIncident): Row[] =>
  listOf<LogLine>(Kladblokregels, 'Kladblokregel')
    .sort((one, other) => Number(one.DTG) - Number(other.DTG))
    .map(({ DTG, Inhoud }) => ({ label: formatTime(timeOf(DTG)), value: textOf(Inhoud) }));
