// What people are called and say every day, and what no list has. A name that is marked as a mistake on every page is what
// an author sees first of a spelling check.

const words = text => text.trim().split(/\s+/)

/**
 * words() splits at any white space, so line breaks may fall anywhere, but a name of two words
 * cannot be an entry: it would become two names. Nothing is folded or normalised, and so each
 * spelling needs its own entry: Ayşe and Ayse, Zoé and Zoe, Léon and Leon. Capitals stay as well,
 * which matters for a name like Ernst that is an ordinary word when written small. The order has
 * no effect on the splitting; the last row stands outside the alphabet, so look there too before
 * adding a name. A name entered twice would be in the array twice.
 */
export const FIRST_NAMES = words(`
Aaron Adam Adelheid Adrian Afra Agnes Agnieszka Ahmed Aischa Aisha Alan Albert Alejandra Alejandro Alessandra Alessandro Alexander Alexej Alfred Ali Alina Aljoscha Alma Alois Amalia Amalie Amanda
Amelie Amir Amira Amy Anastasia Anastasija Anatoli Andi André Andrea Andreas Andrée Andrej Andrew Andrzej Angelika Angelo Anja Ann Anna Annabell Annabelle Annegret Anneliese Annerl Annette Anni Annika
Anselm Ansgar Anthony Antje Antoine Antoinette Anton Antonia Armin Arne Arno Arnold Arthur Artur Ashley August Axel Ayla Aylin Ayşe Ayse Aysel Balthasar Barbara Baris Barış Barry Basia Basti Bastian
Batu Beate Becky Bela Béla Ben Benedikt Benjamin Benni Benno Benny Beppo Bernadette Bernard Bernd Bernhard Berta Bertha Beth Bettina Bianca Bianka Biggi Birgit Birte Bjarne Björn Bobby Bodo Boris Brad
Brandon Brar Brenda Brian Brigitte Broder Brooke Bruce Bruno Burak Burgl Burkhard Burkhart Büsra Camille Carl Carla Carlotta Carmen Carolin Caroline Carrie Carter Caspar Casper Cécile Celine Cem
Chantal Charlotte Chiara Chloe Chris Christa Christian Christine Christoph Christopher Cindy Claire Clara Clark Claudia Claudio Claus Clemens Cleo Cody Colette Colin Conni Conny Constantin Cornelia
Cornelius Craig Cynthia Dana Daniel Daniela Danielle Danny Danuta Darius Dariusz Dascha Dave David Dean Debbie Deborah Defne Denis Deniz Dennis Derek Derya Detlef Diana Diane Diego Dieter Dimitri Dirk
Dmitri Dolores Dominik Dominique Donatella Donna Doris Dorothea Dorothy Dörte Dörthe Doug Douglas Drew Dylan Earl Eberhard Ebru Ece Ed Edda Eddie Edgar Edith Eduard Edward Egon Eike Eileen Ekkehard
Elaine Eleanor Elena Elfriede Elias Elif Elina Elisa Elisabeth Elise Elizabeth Elke Ella Ellen Ellie Elliot Elsa Else Emanuel Emely Emil Émile Emilia Emily Emine Emma Emmeran Emmi Emre Enno Enrico
Enzo Eric Erich Erik Erika Erkan Erna Ernst Erwin Esra Esteban Esther Ethel Etienne Eugen Eugène Eugene Eva Evan Eve Evelyn Ewa Fabian Fabien Fabienne Fabio Fabrizio Farid Farida Fatima Fatma Federico
Felipe Felix Fenja Ferdinand Ferdl Fiete Fina Finja Finn Fiona Flo Florence Florian Fokko Folkert Francesca Francesco Francis François Françoise Frank Franklin Franz Franziska Franzl Frauke Fred
Frederik Freerk Freja Frerich Freya Frida Frieda Friederike Friedrich Fritz Gabi Gabriel Gabriele Galina Gallus Gary Gavin Geesche Gemma Geoffrey Georg Gerald Gérard Gerd Gerda Gerhard Gerlind
Gerlinde Gero Gerti Gertrud Gertrude Gesche Gesine Gianna Gideon Gilbert Gino Giovanni Girgl Gisela Gitti Giulia Giulio Giuseppe Glen Gonzalo Gordon Gosia Gottfried Gottlieb Graham Grant Greg Gregor
Gregory Greta Grete Gretel Gretl Grischa Grzegorz Gudrun Guido Gül Gülay Gunda Gunilla Gunnar Günter Günther Gus Gustav Gwen Haakon Habib Hakan Hakon Halina Halvar Hamid Hank Hanna Hannah Hannes Hanni
Hans Hansi Harald Harm Harper Harriet Hartmut Hartwig Hasan Hassan Hatice Hauke Hazel Heather Hedi Hedwig Heidi Heidrun Heike Heiko Hein Heiner Heinrich Heinz Hektor Helen Helena Helene Hélène Helga
Hella Helmut Hendrik Henning Henri Henriette Henrik Henrike Henry Herbert Heribert Hermann Herta Hias Hiasl Hilde Hildegard Hildegund Hiltrud Hinnerk Hinrich Holger Holly Horst Howard Hubert Hugh Hugo
Hülya Hunter Hüseyin Ian Ibrahim Ida Idris Ignaz Igor Ilaria Ilse Ilvy Imke Immanuel Ina Ines Inés Inga Inge Ingo Ingrid Insa Ira Irene Irina Iris Irmgard Isabel Isabell Isabella Isabelle Ismael
Ismail Isolde Ivo Ivy Iwan Iwona Jackie Jacob Jakob Jakub Jamal Jamie Jamil Jamila Jan Jana Jane Janet Janis Jannik Jannis Janosch Janusz Jara Jasmin Jason Jasper Javier Jaxon Jay Jeanne Jeff Jeffrey
Jelena Jennifer Jenny Jens Jeremias Jeremy Jérôme Jerry Jerzy Jesper Jess Jesse Jessica Jette Jill Jimmy Joachim Joan Jochen Joe Joel Joey Johann Johanna Johannes Johnny Jolanta Jolina Jonas Jonathan
Jonte Jörg Jorge Jorgen Jörgen Jorin Joris José Josef Josefa Josefine Joseph Josephine Josh Joshua Josi Jost Josy Joyce Juan Juana Judith Judy Jule Julia Julian Juliane Julie Julien Juliet Juliette
Julio Julius Juna June Jürgen Juri Jurij Justin Justus Jutta Kaan Kaja Kalle Karim Karima Karin Karl Karlotta Karol Karsten Kasia Kaspar Katharina Käthe Katherine Kathi Kathleen Kathryn Kathy Kati
Katie Katja Katti Kay Keith Kelly Kemal Ken Kendra Kenneth Kenny Kerem Kerstin Kevin Khalid Kian Kiara Kilian Kim Kimberly Kira Kirk Kirsten Kjell Klara Klaus Klemens Konrad Konstantin Korbinian
Kreszenz Kristin Krzysztof Kübra Kunigunde Kurt Kyle Kyra Laila Lana Lance Lara Larissa Larry Lars Laura Lauren Laurent Laurenz Lawrence Layla Lea Leah Leander Leif Lena Leni Lennard Lennart Lenni
Lenny Leo Leon Léon Leona Leonard Leonhard Leonie Leopold Leslie Leszek Levi Levin Leyla Lia Liam Lieselotte Liesl Lilian Liliana Lilith Lilli Lilly Lily Lina Linda Linn Linnea Linus Lio Lisa Lisbeth
Liselotte Lisl Liv Livia Lizzie Logan Lois Loisl Loreen Lorena Lorenzo Lotta Lotte Lotti Lou Louis Louisa Luc Luca Lucas Lucia Luciano Lucie Lucien Lucy Ludger Ludmila Ludwig Luigi Luis Luisa Luise
Lukas Lukasz Luna Lydia Lynn Madeleine Madison Mads Magda Magdalena Maggie Magnus Mahmut Maik Maja Malea Malgorzata Malik Malin Malina Malte Manfred Manni Manuel Manuela Mara Marcel Marco Marcus Marei
Mareike Marek Maren Marga Margaret Margarete Margarethe Margit Margot Margret Marguerite Maria Mariam Mariandl Marianne Marie Mariella Marika Mario Marion Marit Marius Markus Marla Marlene Marlies
Marlis Marshall Marta Martha Martin Martina Marvin Maryam Mascha Mason Massimo Mateo Mateusz Mathias Mathieu Mathilda Matilda Mats Matteo Matthäus Matthew Matthias Matti Mattis Maureen Maurizio Max
Maxi Maxim Maximilian May Maya Mayla Megan Mehmet Meike Melanie Melchior Melek Melina Melissa Menno Meral Merete Merle Merve Mia Micha Michael Michail Michel Michelle Mieke Miguel Mikael Mike Mikkel
Mila Milan Milena Miles Milo Mimi Mina Mira Miriam Mirja Mirjam Mischa Mo Mohammed Molly Momme Mona Moni Monika Monique Morgan Moritz Murat Mustafa Nabil Nadia Nadine Nadira Nadja Naima Nala Nancy
Nannerl Nanni Natalia Natalie Natalja Natascha Nathalie Nathan Neele Neil Nele Nell Nelly Neo Nicholas Nico Nicolas Nicole Niels Nigel Nike Nikita Niklas Nikolai Nikolas Nikolaus Nila Nils Nina Nino
Noah Noël Noel Noemi Nola Noor Nora Norah Norbert Norman Notburga Nuray Nurcan Ocke Odette Okke Oksana Olaf Olav Ole Oliver Olivia Olivier Olli Omar Ömer Onno Orhan Oscar Oskar Osman Oswald Ottilie
Otto Owen Oxana Ozan Özgür Özlem Paco Paige Pam Pamela Paola Paolo Pascal Pat Patricia Patrick Paul Paula Pauline Pawel Paweł Percy Pete Peter Petra Phil Philine Philip Philipp Phoebe Phyllis Pia
Pierre Piet Pietro Pilar Pina Pinar Piotr Pit Pius Pjotr Poldi Poldl Polly Quentin Quirin Rachel Ragna Ragnar Rainer Ralf Ralph Ramón Randy Rania Raoul Raphael Raschid Rashid Rasmus Ray Raymond
Rebecca Rebekka Recep Regina Reginald Reiner Reinhard Reinhold Renate René Renée Resi Resl Reza Ricarda Ricardo Richard Rick Ricky Rieke Rike Riley Rita Rob Robert Roberto Robin Roland Roman Romina
Romy Ron Ronja Rory Rosa Rosalie Rosemarie Rosemary Rosi Rosl Roswitha Roy Roya Ruben Ruby Rudi Rudolf Runa Rupert Ruslan Russell Ruth Ryan Sabine Salim Sally Salomon Salvatore Samantha Samir Samira
Samu Samuel Sandra Sandy Sanna Santiago Sara Sarah Sascha Savannah Scarlett Schirin Schorsch Scott Sean Sebastian Selim Selin Selina Selma Semra Senta Seppl Sergei Sergej Sergio Serkan Seth Sevda
Severin Sevgi Shane Sharon Shawn Sheila Shirin Sibel Sibylle Sidney Siegfried Sienna Siggi Sigrid Silas Silke Silvia Silvio Simon Simone Sina Sinem Skye Smilla Sofia Solveig Songül Sonja Sönke Sontje
Sophia Sophie Soraya Søren Sören Stacy Stan Stanislaw Stanley Stefan Stefania Stefanie Stefano Steffen Stella Stephan Stephanie Stephen Stuart Sue Süleyman Suri Susan Susanne Susi Suzanne Svantje Svea
Sven Svenja Swantje Swetlana Sylvia Sylvie Tabea Tamara Tamina Tamino Tamme Tanja Tarek Tariq Tarkan Tatjana Tayfun Ted Teresa Terry Tessa Thalia Thea Theda Thees Theo Theodor Theresa Thierry Thies
Thilo Thomas Thorben Thorsten Thorwald Tiago Tiffany Tilda Till Tillmann Tilman Tilo Tim Timo Timothy Timur Tina Titus Tjade Tjark Tjorven Tobias Toby Todd Tolga Tom Tomas Tomasz Tomek Tomke Tommaso
Toni Tony Torben Torsten Toska Tove Tracy Traudl Traugott Trevor Tristan Trude Trudi Tyler Ubbo Udo Ufuk Ulf Uli Ulla Ulli Ulrich Ulrike Umberto Umut Urs Ursula Ute Uwe Vadim Valentin Valentina
Valérie Valerie Vanessa Veit Vera Verena Vernon Veronika Véronique Vicente Vicky Victor Victoria Viktor Viktoria Vince Vincent Vincenzo Viola Violet Vitus Vivian Vivien Volkan Volker Vroni Walburga
Waldemar Wallace Walter Waltraud Wanda Wanja Warren Wastl Wayne Wencke Wendelin Wendy Wenke Wenzel Wera Werner Wesley Wiebke Wieland Wiggerl Wilfried Wilhelm Wilhelmine Wilko Willi Willie Willow Willy
Wilma Winston Wojciech Wojtek Wolfgang Wolfram Xaver Xaverl Xavier Ximena Yannick Yannik Yasemin Yasmin Yasmina Ylva Ylvi Younes Yunus Yusuf Yves Yvette Yvonne Zach Zacharias Zahra Zara Zbigniew Zelda
Zeno Zenzi Zeynep Zita Zoe Zoé Zofia Zora Zosia
Emmerich Fatou Franzi Friedhelm Halvard Klaas Leberecht Nepomuk Theres`)

/**
 * Spellings that sound alike are separate entries, as nothing here derives one from another:
 * Maier, Mair, Mayer, Mayr, Meier and Meyer, or Voß and Voss, Keßler and Kessler, Şahin and Sahin.
 * Names are given in their base form, so Müller is here and the genitive Müllers is not. Some,
 * such as Frank, Martin, Walter and Werner, are in FIRST_NAMES as well; code that joins the two
 * arrays gets them twice unless it puts them into a set.
 */
export const LAST_NAMES = words(`
Ahrens Aigner Albrecht Andersen Anderson Andersson Arnold Arslan Aslan Auer Aydin Bach Bailey Baker Barth Bauer Baumann Beck Becker Beethoven Behrend Behrends Behrendt Behrens Beier Bennett Berger
Berglund Bergmann Beyer Bianchi Bichler Bischoff Blanchard Blum Böhm Bonnet Brandl Brandt Braun Brecht Breuer Brinkmann Brodersen Brooks Brown Brückner Brunner Busch Campbell Carstensen Çelik Celik
Chevalier Christiansen Clausen Claussen Cole Collins Conrad Conti Cooper Costa Cox Decker Demir Diehl Dietrich Dogan Döring Dubois Dupont Durand Dvorak Eberl Eckert Edwards Egger Ehlers Eichner
Einstein Eisele Engel Eriksson Esposito Evans Falk Feddersen Fernandez Ferreira Fiedler Fischer Fontaine Forster Fox Frank Franke Freud Frey Friedrich Fritsch Fuchs Garcia Gebhardt Gerlach Geyer
Girard Göbel Goethe Gomez Gonzalez Götz Graf Greiner Gruber Gschwendtner Günther Haas Haase Hahn Hansen Harms Harris Hartmann Haslinger Hauser Hayes Hegel Heinrich Hempel Hennig Hentschel Herrmann
Hess Heß Hildebrandt Hill Hinrichs Hinterhuber Höfer Hofer Hoffmann Hofmann Hofstetter Hohmann Holzer Hopf Horn Horvat Huber Hübner Hughes Ionescu Iwanow Jackson Jäger Janke Jankowski Jansen Janssen
Janßen Jensen Johansen Johansson Jung Kafka Kaiser Kant Karlsson Kaya Keller Kessler Ketelsen Keßler Kilic King Kirchmayr Klein Klose Knoll Koc Koch Köhler Kolb König Köster Kovac Kovacs Kowalczyk
Kowalski Krämer Kraus Krause Krawczyk Kreitmayr Kremer Kretschmer Kristensen Kroll Krüger Kruse Kuhn Kühn Kunze Lambert Lang Lange Larsen Lechner Lefebvre Lehmann Leitner Lemke Leroy Lewandowski
Lindemann Lindgren Lindner Lindqvist Lohmann Lopez Lorenz Ludwig Maier Mair Marquardt Martin Martinez Matthes Mayer Mayr Meier Meindl Meißner Menzel Merkel Merz Meyer Miller Mitchell Möller Moreau
Moretti Moriarty Mozart Müller Münch Murphy Nagy Naumann Neumann Nguyen Niedermayer Niedermeier Nielsen Niemann Nietzsche Nilsson Noack Noll Nolte Novak Novotny Nowak Obermaier Oliveira Olsen Onken
Ott Otto Özdemir Özkan Öztürk Pape Parker Paulsen Pedersen Pereira Perez Peters Petersen Petrov Petrow Petzold Pfeiffer Phillips Pichler Pohl Polat Popescu Popow Preuß Reed Reichel Reimann Reimer
Reitinger Ricci Richardson Richter Riedel Rilke Röder Rodriguez Rösler Rossi Roth Rousseau Rudolph Rupp Russo Şahin Sahin Sanchez Santos Sauer Schäfer Schaller Schiller Schindler Schlüter Schmid
Schmidt Schmitt Schmitz Schneider Scholz Schopenhauer Schreiber Schröder Schubert Schulte Schulz Schulze Schumacher Schuster Schwab Schwaiger Schwarz Sedlmeier Seidel Seifert Shaw Sherlock Siebert
Silva Simon Singer Smirnow Smith Sokolow Sommer Späth Stadler Stadlmayr Steger Stein Steiner Stewart Stoll Stone Straub Strobel Svensson Svoboda Szabo Tammen Thiel Thiele Thieme Thoma Thomas Thomsen
Timm Toth Ubben Ullrich Unger Unterberger Vogel Vogl Vogt Voigt Volkow Voss Voß Wagener Wagner Wallner Walter Watson Weber Wegener Wegner Weidner Weigel Weigl Wendt Werner Wetzel White Wilke Wilson
Winkler Winter Wirth Wisniewski Witt Witte Wittmann Wojcik Wolf Wolff Wolter Wood Wright Wulf Wulff Yildiz Yıldız Yilmaz Young Ziegler Zimmermann Zoller Zöller
Brandstetter Fontane Lüdecke Pfisterer Rohde Varga Wiegand Wirtz`)

/** Makes, places and abbreviations that everybody knows. */
export const KNOWN = words(`
ADHS Aarhus Antalya Aperol Auckland BKA Bairisch Berlinerisch Bilbao Blankenese Bratislava Brisbane Bronx Brünn CT Calais Caracas Cartier Casablanca Castrop Corona Covid DNS Denver Doha Eimsbüttel Eppendorf
Fanta Fehmarn Föhr Garmisch Gent Gera Giesing Glock Granada Haidhausen Hameln Hamm Harburg Hartz Hermannplatz Herne Hiddensee Hohenstein Hongkong Houston Husumer Ibiza Ikea Instagram Izmir KI
Kattowitz Kudamm Kyjiw Kyoto LKA Lausanne Lemberg Lich Lodz Lwiw Lyon MRT Malaga Melbourne Michigan Moabit Moers Montana Montevideo Mumbai Müggelsee Nantes Netflix Neuhausen Niederlauterbach OP Odense
Osaka Ottensen Pasing Pellworm Perth Quito Rauxel Remscheid SEK Schwabing Sendling Sevilla Shanghai Siena Solingen Stade Starnberg Steglitz Tallinn Usedom Utah Valencia Vegas Villach WG WGs Wandsbek
Watzmann WhatsApp Witten Zeil
Airbnb Arnheim Lund PowerPoint Steyr Verden`)

/** Verbs, adjectives and adverbs that the lists lack. */
export const ADJECTIVES = words('klitschig urbar arbeitsmüde arkan bestaubt clean drachisch druidisch elbisch gnomisch hakennasig hohlwangig koboldhaft orkisch schamanisch sturmumtost trollisch unverschlossen verhuscht zwergisch')
/**
 * Entries are bare infinitives, with no mark for where a verb separates: nothing in
 * "ineinanderfließen" says that its forms are "fließt ineinander" and "ineinandergeflossen". The
 * prefix can be long, as in "auseinanderklamüsern", or missing, as in "kalken". Not all end in
 * "en": "nesteln", "kokeln", "fingern" and "wummern" have only an n behind the stem, so cutting
 * two letters off would damage them. The string is split at white space, so a verb written as two
 * words would fall apart into two entries.
 */
export const VERBS = words('anbrassen dalassen dazudenken vollmalen darüberfahren zusammenschieben beisammenhaben dafürkönnen bullern nebeneinandersitzen nebeneinanderliegen nebeneinandergehen aneinanderdrücken auseinanderklamüsern gegeneinanderprallen gegeneinanderstellen gegeneinanderschlagen hintereinanderstehen hintereinandergehen hintereinanderstellen ineinanderfließen ineinanderstecken ineinanderfallen ineinanderverkeilen ineinanderstülpen ineinanderstellen übereinanderschlagen übereinanderstapeln übereinanderwerfen übereinanderlegen untereinanderstehen untereinanderschreiben voneinanderlösen zueinanderpassen zueinanderstehen zueinanderhalten dahocken dahängen danebenlegen dazusetzen dazustellen dazuerfinden dazuzahlen dransetzen rumzicken zusammenscheißen herumdrucksen abluchsen umtopfen zuprosten kalken bläuen fugen zäumen gurten bosseln kokeln pullen dabeisitzen daraufklopfen darinstehen ablatschen anraunzen auspowern darauflegen daraufsetzen daraufstellen daraufwerfen darüberstreichen draufsetzen fingern flauen hicksen klacken knarzen liken nesteln ploppen posten schafkopfen teleportieren verknautschen wummern zerbeulen zerrupfen zerschinden zerschleißen zuprosten zuraunen')
export const ADVERBS = words('nebeneinanderher dessentwillen frites hintenraus anbrassen kalken bläuen fugen zäumen gurten bosseln kokeln pullen dabeisitzen daraufklopfen darinstehen dadrauf dadrin feiertags hintenrum meuchlings mittenrein nachtsüber obendrüber seitlings sintemal sonstwer spätabends unterdes woandershin')

/**
 * Two kinds of words share this array: exclamations, and verbs run together with a following "du"
 * or "es", such as "biste" for "bist du" and "gibts" for "gibt es". The latter are written without
 * an apostrophe, so "gibt's" is not an entry. Lengthened sounds are listed one by one: "hm" and
 * "hmm" are here, "hmmm" is not. Capitals count too, which is why "plopp" and "Plopp" both appear;
 * the others are given in small letters only. An expression of several words would be split into
 * its parts.
 */
export const SAID = words('pff hatschi potz tack wurscht hm hmm oha naja aua ey ups hoppla boah puh brr psch pscht hehe hahaha joa jep jepp jippie moin sorry bumm ciao grüezi hä häh herrje herrjemine hmhm huhu igittigitt klack klingeling mhm oje ohje ojemine öhm plopp Plopp rumms rums schwupps servus wumm yeah yep yippie zefix biste haste kannste siehste weißte willste gabs gehts gibts gings habs hats hätts ists kanns klappts machts reichts stimmts wars wärs wirds')

/** Forms of the spoken language, each with the word that it is read as. */
export const SHORTER = [['schrei', 'schreie'], ['fang', 'fange'], ['stör', 'störe'], ['sitz', 'sitze'], ['treff', 'treffe'], ['tausch', 'tausche'], ['Stund', 'Stunde'], ['hub', 'hob'], ['huben', 'hoben'], ['viere', 'vier'], ['zweien', 'beiden'], ['fünfe', 'fünf'], ['Käpt’n', 'Kapitän'], ["Käpt'n", 'Kapitän'], ['nix', 'nichts'], ['sowas', 'etwas'], ['drum', 'darum'], ['heut', 'heute'], ['erstmal', 'zunächst'], ['aufm', 'auf'], ['Jungs', 'Burschen'], ['frug', 'fragte'], ['sechse', 'sechs'], ['neuneinhalb', 'neun'], ['zehneinhalb', 'zehn'], ['kreuz', 'quer']]
