/*
 * Checks how an incident becomes rows of text and a place on the map, whatever shape its lists,
 * numbers and empty elements have. The rows of facts, callers and log are joined into one list of
 * lines and compared in that order.
 */
import { callersOf, factsOf, logOf, placeOf, type GmsIncident } from './incident';

const EMPTY = { IncidentLocatie: { Plaatsnaam: 'Amsterdam' } };
const at = (hour: number) => new Date(2027, 0, 1, hour, 5).getTime();

/**
 * The log is given latest first, with one time as a text, to show that it gets sorted. The first
 * caller is named because the case of "normaal" does not matter, the second and third stay
 * anonymous, and the fourth has nothing to show and gives no line.
 */
const FULL: GmsIncident = {
  IncidentNummer: '12',
  Meldkamer: 'HRB',
  IncidentLocatie: { XYCoordinaten: { XCoordinaat: '155000', YCoordinaat: 463000 }, Locatie2: { Naam: 'Kade' }, Huisnummer: '3' },
  PolDisciplineGegevens: { StartDTG: '2027-01-01T07:40', MeldingClassificaties: { b: 'Brand', a: 'Gebouw' } },
  Melders: [{ Anoniem: 'NORMAAL', Telefoonnummer: '020' }, { Anoniem: 'Geheim', Naam: 'Jan' }, { Naam: 'Piet' }, { Anoniem: 'normaal' }],
  Kladblokregels: {
    Kladblokregel: [
      { DTG: at(9), Inhoud: 'Later' },
      { DTG: String(at(8)), Inhoud: 'Eerst' },
    ],
  },
};

const lines = (incident: GmsIncident) =>
  [...factsOf(incident), ...callersOf(incident), ...logOf(incident)].map(({ label, value }) => `${label} ${value}`);

// A place without a name keeps an empty first part, hence the two spaces before Amsterdam: one
// follows the label, the other joins the empty name.
test.each([
  [
    FULL,
    ['Incidentnummer: 12 (HRB 12)', 'Tijstip: 01-01-2027 07:40', 'Classificatie: Brand - Gebouw', 'Locatie: Kade 3'],
    ['Tel.nr melder 1 020', 'Melder 2 Anoniem', 'Melder 3 Anoniem', '08:05 Eerst', '09:05 Later'],
  ],
  [{}, [], []],
  [{ IncidentLocatie: {}, PolDisciplineGegevens: {} }, ['Locatie: '], []],
  [
    // As its messages have empty elements
    {
      IncidentLocatie: { NaamLocatie1: {}, Huisnummer: null, Plaatsnaam: 'Amsterdam' },
      Melders: [null, { Anoniem: 'normaal', Naam: {} }],
      Kladblokregels: [{ DTG: at(8), Inhoud: {} }],
    } as any,
    ['Locatie:  Amsterdam'],
    ['08:05 '],
  ],
  [
    { Melders: { Melder: { Anoniem: 'normaal', Naam: 'Jan' } }, Kladblokregels: { DTG: at(8), Inhoud: 'Rook' } },
    ['Naam melder 1 Jan'],
    ['08:05 Rook'],
  ],
])('an incident shows what it has, however the system writes its lists', (incident, facts, others) =>
  expect(lines(incident)).toEqual([...facts, ...others]),
);

// Coordinates may stand in a record of their own or in the place itself, as numbers or as texts.
test.each([
  [FULL, [52.1551744, 5.38720621]],
  [{ IncidentLocatie: { XCoordinaat: 155000, YCoordinaat: '463000' } }, [52.1551744, 5.38720621]],
  [{ IncidentLocatie: { XYCoordinaten: { XCoordinaat: null, YCoordinaat: '' } } }, undefined],
  [EMPTY, undefined],
  [{}, undefined],
])('an incident is on the map only where its place is known', (incident, place) => expect(placeOf(incident)).toEqual(place));
